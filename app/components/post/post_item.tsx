import {memo} from 'react';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {PostId} from '@/components/markdown/post_id';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {PostListLocations} from '@/model/posts/constants';
import {isNotice, isPostEphemeral} from '@/model/posts/posts';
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
import {hasOptions} from './post_presses';
import {PostProfilePicture} from './post_profile_picture';
import {SystemHeader} from './system_header';
import {SystemMessage} from './system_message';
import {ThreadFooter} from './thread_footer';
import {usePostPress} from './use_post_press';

/*
 * This folder shows a single post. Start with `Post` in this file, which puts a row together: pre-header, picture,
 * header, body and thread footer. `getPostRow` selects what the row needs from the store, `usePostPress` handles taps.
 */

interface Options extends PostPlace {
    /** Marks the post that a link opened. */
    highlight?: boolean;
    /** Marks pinned and saved posts with a background colour. True by default. */
    highlightPinnedOrFlagged?: boolean;
    /** Doesn't mark the post as pinned. */
    skipPinnedHeader?: boolean;
    /** Doesn't mark the post as saved. */
    skipFlaggedHeader?: boolean;
    /** Whether posts without replies have a reply button, too. With collapsed threads, no post has one. */
    shouldRenderReplyButton?: boolean;
    /** Whether to show the reactions, and to offer some in the post's options. True by default. */
    showAddReaction?: boolean;
    /** The id of an element outside of the post that screen readers read with it, such as its channel. */
    describedBy?: string;
    testID?: string;
}

export interface PostItemProps extends Options {
    postId?: string;
    /** Shown instead of the stored post with `postId`. */
    post?: PostRecord;
}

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
    describedBy,
    testID,
}: Options & {post: PostRecord}) {
    const text = useText();
    const row = useSelector(state => getPostRow(state, post, {previousPostId, location}), sameFields);
    const {thread} = row;
    // A post that a link opened is at the top of the list, where the author's name above it is out of sight.
    const isConsecutive = row.isConsecutive && !highlight;
    const press = usePostPress({post, location, showAddReaction});
    const showsPinned = post.is_pinned === true && !skipPinnedHeader;
    const showsSaved = row.isSaved && !skipFlaggedHeader;
    const isMarked = highlightPinnedOrFlagged && (showsPinned || showsSaved);

    const header = isNotice(post) ? (
        <SystemHeader createAt={post.create_at} />
    ) : (
        <PostHeader post={post} row={row} location={location} shouldRenderReplyButton={shouldRenderReplyButton} />
    );
    const body = row.isCall ? (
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
                isConsecutive && styles.consecutive,
                isMarked && styles.marked,
                highlight && styles.linked,
            )}
            aria-describedby={describedBy}
            longPressLabel={hasOptions(post, false) ? text('post_info.options') : undefined}
            testID={testID && `${testID}.${post.id}`}
        >
            {(showsPinned || showsSaved) && <PostPreHeader isPinned={showsPinned} isSaved={showsSaved} />}
            {!isConsecutive && <PostProfilePicture post={post} row={row} />}
            {isConsecutive ? <span className="visually-hidden">{row.authorName}</span> : header}
            <div className={concatStyles(styles.content, (thread || post.failed) && styles.stack)}>
                {isNotice(post) && !isPostEphemeral(post) ? <SystemMessage post={post} /> : body}
                {thread && (
                    <ThreadFooter
                        thread={thread}
                        location={PostListLocations.CHANNEL}
                        testID={testID && `${testID}.${post.id}.thread`}
                    />
                )}
            </div>
            {Boolean(thread?.unread_replies) && (
                <span className={concatStyles('dot', styles.unreadReplies)}>
                    <IntlText
                        id="threads.newReplies"
                        values={{count: thread?.unread_replies}}
                        className="visually-hidden"
                    />
                </span>
            )}
        </FeedbackTouchable>
    );
}

/** A post in a list, with its files, reactions and thread footer. `usePostPress` describes taps and long presses. */
export const PostItem = memo(function PostItem({postId = '', post: override, ...options}: PostItemProps) {
    const stored = useSelector(state => getPost(state, postId));
    const post = override ?? stored;
    return (
        post && (
            <PostBoundary post={post}>
                <PostId value={post.id}>
                    <Post {...options} post={post} />
                </PostId>
            </PostBoundary>
        )
    );
});
