import {memo, useEffect, useId} from 'react';
import {PostItem} from '@/components/post/post_item';
import {DateSeparator} from '@/components/post_list/date_separator';
import {reportVisiblePosts} from '@/model/events';
import {PostListLocations, Posts} from '@/model/posts/constants';
import {useSelector} from '@/store/react';
import {getPost} from '@/store/selectors/posts/posts';
import {ResultChannelInfo} from './result_channel_info';

export interface ResultLook {
    /** Shows the channel above each post. True by default. */
    showsChannel?: boolean;
    /** Marks posts of archived channels. */
    showsArchived?: boolean;
    /** Tints pinned and saved posts. */
    highlightPinnedOrFlagged?: boolean;
    /** Hides the line that marks saved posts. */
    skipFlaggedHeader?: boolean;
    /** Hides the line that marks pinned posts. */
    skipPinnedHeader?: boolean;
}

interface Props {
    postId: string;
    look: ResultLook;
}

/** A post in a result list, with its date and channel. Loads its images as soon as it is mounted. */
export const SearchResultPost = memo(function SearchResultPost({postId, look}: Props) {
    const {showsChannel = true, showsArchived = false, ...postOptions} = look;
    const post = useSelector(state => getPost(state, postId));
    const channelInfoId = useId();
    // The virtual list mounts only the rows near the view.
    useEffect(() => reportVisiblePosts([postId]), [postId]);
    if (!post) {
        return null;
    }
    return (
        <>
            <DateSeparator date={post.create_at} />
            {showsChannel && (
                <ResultChannelInfo id={channelInfoId} channelId={post.channel_id} showsArchived={showsArchived} />
            )}
            <PostItem
                {...(post.state === Posts.POST_DELETED ? {} : {...postOptions, shouldRenderReplyButton: true})}
                postId={postId}
                location={PostListLocations.SEARCH}
                showAddReaction={false}
                describedBy={showsChannel ? channelInfoId : undefined}
                testID="search_result_post.post"
            />
        </>
    );
});
