import {memo} from 'react';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {PostListLocations} from '@/model/posts/constants';
import {fromAutoResponder, isPostEphemeral, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {useSelector} from '@/store/react';
import {getPost} from '@/store/selectors/posts/posts';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import {CallMessage} from './call_message';
import {getPostRow, type PostPlace} from './get_post_row';
import styles from './post.module.css';
import {PostBody} from './post_body';
import {PostBoundary} from './post_boundary';
import {PostHeader} from './post_header';
import {PostPreHeader} from './post_pre_header';
import {PostProfilePicture} from './post_profile_picture';
import {SystemHeader} from './system_header';
import {SystemMessage} from './system_message';
import {ThreadFooter} from './thread_footer';
import {usePostPress} from './use_post_press';

interface Looks extends PostPlace {
    /** A link led to it. */
    highlight?: boolean;
    /** Tints a post that is pinned or saved. */
    highlightPinnedOrFlagged?: boolean;
    skipPinnedHeader?: boolean;
    skipFlaggedHeader?: boolean;
    shouldRenderReplyButton?: boolean;
    showAddReaction?: boolean;
    testID?: string;
}

export interface PostItemProps extends Looks {
    postId?: string;
    /** Shown instead of the stored one. */
    post?: PostRecord;
}

/** What the server says by itself. */
const isNotice = (post: PostRecord): boolean => isSystemMessage(post) && !fromAutoResponder(post);

function Post({
    post,
    previousPostId,
    location,
    highlight = false,
    highlightPinnedOrFlagged = true,
    skipPinnedHeader = false,
    skipFlaggedHeader = false,
    shouldRenderReplyButton = false,
    showAddReaction = true,
    testID,
}: Looks & {post: PostRecord}) {
    const row = useSelector(state => getPostRow(state, post, {previousPostId, location}), sameFields);
    const {isConsecutive, thread} = row;
    const press = usePostPress({post, location, showAddReaction});
    const showsPinned = post.is_pinned === true && !skipPinnedHeader;
    const showsSaved = row.isSaved && !skipFlaggedHeader;
    const isMarked = highlightPinnedOrFlagged && (showsPinned || showsSaved);

    const header = isNotice(post) ? (
        <SystemHeader createAt={post.create_at} />
    ) : (
        <PostHeader post={post} row={row} location={location} shouldRenderReplyButton={shouldRenderReplyButton} />
    );
    const words = row.isCall ? (
        <CallMessage post={post} />
    ) : (
        <PostBody post={post} row={row} location={location} showAddReaction={showAddReaction} />
    );
    return (
        <FeedbackTouchable
            container
            {...press}
            className={concatStyles(
                styles.post,
                isConsecutive && styles.joined,
                isMarked && styles.marked,
                highlight && styles.focused,
            )}
            testID={testID && `${testID}.${post.id}`}
        >
            <PostPreHeader isPinned={showsPinned} isSaved={showsSaved} />
            {!isConsecutive && <PostProfilePicture post={post} row={row} />}
            {!isConsecutive && header}
            <div className={concatStyles(styles.content, (thread || post.failed) && styles.stack)}>
                {isNotice(post) && !isPostEphemeral(post) ? <SystemMessage post={post} /> : words}
                {thread && (
                    <ThreadFooter
                        thread={thread}
                        location={PostListLocations.CHANNEL}
                        testID={testID && `${testID}.${post.id}.thread`}
                    />
                )}
            </div>
            {Boolean(thread?.unread_replies) && <span className={concatStyles('dot', styles.unseen)} />}
        </FeedbackTouchable>
    );
}

/** One post, as lists show it. */
export const PostItem = memo(function PostItem({postId = '', post: given, ...looks}: PostItemProps) {
    const stored = useSelector(state => getPost(state, postId));
    const post = given ?? stored;
    return (
        post && (
            <PostBoundary post={post}>
                <Post {...looks} post={post} />
            </PostBoundary>
        )
    );
});
