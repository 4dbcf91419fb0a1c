/*
 * Shows the two tabs above the list and the button beside them. The component holds no state of
 * its own: choosing a tab only dispatches an action, and the selection changes when the parent
 * passes a new `viewingUnreads`.
 */
import {tellFailure} from '@/actions/server_call';
import {markAllThreadsInTeamRead} from '@/actions/threads/read_thread';
import {handleViewingGlobalThreadsAll, handleViewingGlobalThreadsUnreads} from '@/actions/threads/threads_screen';
import {ask} from '@/alerts/alerts';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {Tabs} from '@/components/kit/tabs';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import styles from './global_threads.module.css';

/**
 * The two flags are independent: `viewingUnreads` selects the tab, while `haveUnreads` adds the
 * dot to the label of the unread tab, whichever tab is open.
 */
interface Props {
    viewingUnreads: boolean;
    haveUnreads: boolean;
}

/** Switches between all followed threads and the unread ones. A button marks them all as read after a question. */
export function ThreadListHeader({viewingUnreads, haveUnreads}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    // The ids come from the render in which the button was pressed. If the current team changes
    // while the question is open, the threads of the earlier team are still the ones marked.
    const markAllAsRead = async () => {
        const isSure = await ask({
            title: 'global_threads.markAllRead.title',
            text: 'global_threads.markAllRead.message',
            accept: 'global_threads.markAllRead.markRead',
            decline: 'global_threads.markAllRead.cancel',
        });
        if (isSure) {
            dispatch(tellFailure(markAllThreadsInTeamRead(userId, teamId)));
        }
    };
    // This label is an element and not a string as for the other tab, since it has to carry the
    // dot next to its text.
    const unreads = (
        <span className={styles.unreads}>
            {text('global_threads.unreads')}
            {haveUnreads && <i className={`dot ${styles.dot}`} data-testid="global_threads.unreads_dot" />}
        </span>
    );
    return (
        <Tabs
            tabs={[
                {id: 'all', label: text('global_threads.allThreads'), testID: 'global_threads.all_threads'},
                {id: 'unreads', label: unreads, testID: 'global_threads.unread_threads'},
            ]}
            selected={viewingUnreads ? 'unreads' : 'all'}
            onSelect={id =>
                dispatch(id === 'all' ? handleViewingGlobalThreadsAll() : handleViewingGlobalThreadsUnreads())
            }
        >
            <IconButton
                icon="playlist-check"
                label={text('global_threads.markAllRead.label')}
                onPress={markAllAsRead}
                testID="global_threads.mark_all_read"
            />
        </Tabs>
    );
}
