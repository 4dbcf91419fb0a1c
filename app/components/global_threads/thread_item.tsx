/*
 * Draws one row of the list from a thread id alone. The row reads the thread, its post, the
 * starter and the channel from the store itself, so a change to one of them reaches the row
 * without new props from the list. The badge, the head line, the message and the footer are all
 * derived from these values.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {getPost as fetchPost} from '@/actions/posts/loading/load_posts';
import {Badge} from '@/components/kit/badge';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {PlainTextMarkdown} from '@/components/markdown/plain_text_markdown';
import {ThreadFooter} from '@/components/post/thread_footer';
import {FriendlyDate} from '@/components/text/friendly_date';
import {IntlText} from '@/components/text/intl_text';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {goToThread} from '@/model/events';
import {PostListLocations, Posts} from '@/model/posts/constants';
import {displayUsername} from '@/model/users/users';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getPost} from '@/store/selectors/posts/posts';
import {getThread} from '@/store/selectors/threads';
import {getUser} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import styles from './global_threads.module.css';

/** A thread in the list of those that the user follows. A tap opens it, a long press opens its options. */
export function ThreadItem({threadId}: {threadId: string}) {
    const thread = useSelector(state => getThread(state, threadId));
    const text = useText();
    const stored = useSelector(state => getPost(state, threadId));
    // The stored post wins over the copy inside the thread, so an edit or a deletion that reaches
    // the store shows here even if that copy still has the old content.
    const post = stored ?? thread?.post;
    const starter = useSelector(state => getUser(state, post?.user_id ?? ''));
    const channelName = useSelector(state => getChannel(state, post?.channel_id ?? '')?.display_name);
    // Once the post is stored, undefined is passed and there is nothing to load. This hook and the
    // selectors have to stay above the early return, because React needs the same hooks in the
    // same order on each render.
    useBackgroundLoad(stored ? undefined : {key: `post ${threadId}`, run: fetchPost(threadId)});
    // A thread that brings its own post is shown without waiting for the load. A stored post
    // without a thread is not enough for a row.
    if (!thread || !post) {
        return null;
    }

    // The badge puts mentions first: 3 mentions and 5 replies give 3, no mentions and 5 replies
    // give -1 for the dot, and neither gives 0.
    const {unread_mentions: mentions = 0, unread_replies: replies = 0, last_reply_at: lastReplyAt = 0} = thread;
    // A deleted post keeps its row. A notice replaces the starter's name and the message is left
    // out, while the channel, the date and the footer remain.
    const isDeleted = post.state === Posts.POST_DELETED;
    const testID = `global_threads.${threadId}`;
    return (
        <FeedbackTouchable
            container
            className={styles.row}
            onPress={() => goToThread(post)}
            onLongPress={() => {
                dismissKeyboard();
                showModalOverCurrentContext('GlobalThreadOptions', {rootId: threadId});
            }}
            longPressLabel={text('post_info.options')}
            testID={`${testID}.item`}
        >
            <Badge
                count={mentions || (replies ? -1 : 0)}
                testID={`${testID}.${mentions ? 'unread_mentions' : 'unread_dot'}`}
            />
            <div className={styles.head}>
                {isDeleted ? (
                    <IntlText id="threads.deleted" className={concatStyles('line', styles.author, styles.deleted)} />
                ) : (
                    <span className={concatStyles('line', styles.author)}>{displayUsername(starter, 'full_name')}</span>
                )}
                {channelName && <span className="tag line">{channelName}</span>}
                <FriendlyDate value={lastReplyAt} />
            </div>
            <div>
                {!isDeleted && post.message && (
                    <p className={styles.message}>
                        <PlainTextMarkdown value={post.message} />
                    </p>
                )}
                <ThreadFooter
                    thread={thread}
                    starterId={post.user_id}
                    location={PostListLocations.GLOBAL_THREADS}
                    testID={`${testID}.footer`}
                />
            </div>
        </FeedbackTouchable>
    );
}
