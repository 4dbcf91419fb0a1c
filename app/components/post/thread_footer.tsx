import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IntlText} from '@/components/text/intl_text';
import {Avatars} from '@/components/users/avatars';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import type {StoredThread} from '@/model/threads';
import {FollowButton} from './follow_button';
import styles from './thread_footer.module.css';

interface Props {
    thread: StoredThread;
    /** The author of the root post, who is shown first in the list of threads. Not used elsewhere. */
    starterId?: string;
    location: PostListLocation;
    testID?: string;
}

/** Returns the participants' ids, the latest first. In the list of threads the author of the root post comes first. */
function getParticipantIds({participants}: StoredThread, starterId?: string, isInThreadList = false): string[] {
    const ids = (participants ?? []).map(({id}) => id).reverse();
    return isInThreadList && starterId ? [starterId, ...ids.filter(id => id !== starterId)] : ids;
}

/**
 * The participants and the number of replies below a root post, with a button to follow the thread. A press on the
 * participants lists them. In the list of threads, the button is missing, and only unread replies are counted if there
 * are any.
 */
export function ThreadFooter({thread, starterId, location, testID}: Props) {
    const isInThreadList = location === PostListLocations.GLOBAL_THREADS;
    const {reply_count: replies = 0, unread_replies: unread = 0} = thread;
    const isFollowing = thread.is_following === true;
    const userIds = getParticipantIds(thread, starterId, isInThreadList);
    return (
        <footer className={styles.thread} data-link data-testid={testID}>
            {userIds.length > 0 && <Avatars userIds={userIds} />}
            {!isInThreadList && replies > 0 && <OrvicIcon name="reply-outline" className="icon-small" />}
            {isInThreadList && unread > 0 ? (
                <IntlText id="threads.newReplies" values={{count: unread}} className={styles.unread} />
            ) : (
                replies > 0 && <IntlText id="threads.replies" values={{count: replies}} className={styles.replies} />
            )}
            {!isInThreadList && (
                <FollowButton
                    threadId={thread.id ?? ''}
                    isFollowing={isFollowing}
                    testID={testID && `${testID}.${isFollowing ? 'following' : 'follow'}`}
                />
            )}
        </footer>
    );
}
