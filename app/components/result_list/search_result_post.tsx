import {memo, useEffect} from 'react';
import {PostItem} from '@/components/post/post_item';
import {DateSeparator} from '@/components/post_list/date_separator';
import {reportVisiblePosts} from '@/model/events';
import {PostListLocations, Posts} from '@/model/posts/constants';
import {useSelector} from '@/store/react';
import {getPost} from '@/store/selectors/posts/posts';
import {ResultChannelInfo} from './result_channel_info';

export interface ResultLook {
    /** Names the channel above each post. */
    showsChannel?: boolean;
    tellsArchived?: boolean;
    highlightPinnedOrFlagged?: boolean;
    skipFlaggedHeader?: boolean;
    skipPinnedHeader?: boolean;
}

interface Props {
    postId: string;
    look: ResultLook;
}

/** A found post, with its day and its channel. */
export const SearchResultPost = memo(function SearchResultPost({postId, look}: Props) {
    const {showsChannel = true, tellsArchived = false, ...ofPost} = look;
    const post = useSelector(state => getPost(state, postId));
    // Only rows in view are there at all.
    useEffect(() => reportVisiblePosts([postId]), [postId]);
    if (!post) {
        return null;
    }
    return (
        <>
            <DateSeparator date={post.create_at} />
            {showsChannel && <ResultChannelInfo channelId={post.channel_id} tellsArchived={tellsArchived} />}
            <PostItem
                {...(post.state === Posts.POST_DELETED ? {} : {...ofPost, shouldRenderReplyButton: true})}
                postId={postId}
                location={PostListLocations.SEARCH}
                testID="search_result_post.post"
            />
        </>
    );
});
