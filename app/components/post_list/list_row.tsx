import {memo, useState} from 'react';
import {PostItem} from '@/components/post/post_item';
import type {PostListLocation} from '@/model/posts/constants';
import {getDateForDateLine, isDateLine, isStartOfNewMessages} from '@/model/posts/list_items';
import {isCombinedUserActivityPost} from '@/model/posts/posts';
import {CombinedUserActivity} from './combined_user_activity';
import {DateSeparator} from './date_separator';
import {NewMessagesLine} from './new_messages_line';

/** The props that are the same for all rows of a list. */
export interface RowOptions {
    location?: PostListLocation;
    /** The post that a link opened. */
    highlightPostId?: string;
    /** Tints pinned and saved posts. */
    highlightPinnedOrFlagged?: boolean;
    /** Whether posts without replies have a reply button, too. */
    shouldRenderReplyButton?: boolean;
    testID?: string;
}

interface Props {
    item: string;
    /** The next older item that is not a separator. */
    previousItem?: string;
    rowOptions: RowOptions;
}

/** Renders an item of a list: a post, a combined entry for users who joined or left, or a separator. */
export const ListRow = memo(function ListRow({item, previousItem, rowOptions}: Props) {
    const {highlightPostId, testID, ...postOptions} = rowOptions;
    // The oldest post has a header. The header stays when older posts load, because removing it would move the posts
    // below.
    const [wasOldest] = useState(previousItem === undefined);
    if (isStartOfNewMessages(item)) {
        return <NewMessagesLine testID={testID && `${testID}.new_messages_line`} />;
    }
    if (isDateLine(item)) {
        return <DateSeparator date={getDateForDateLine(item)} />;
    }
    if (isCombinedUserActivityPost(item)) {
        return <CombinedUserActivity postId={item} testID={testID && `${testID}.combined_user_activity`} />;
    }
    return (
        <PostItem
            {...postOptions}
            postId={item}
            previousPostId={wasOldest ? undefined : previousItem}
            highlight={item === highlightPostId}
            testID={testID && `${testID}.post`}
        />
    );
});
