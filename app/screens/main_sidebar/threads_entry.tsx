import {useEffect} from 'react';
import {completeUnreadThreads, getThreads} from '@/actions/threads/load_threads';
import {handleViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import rowStyles from '@/components/channels/channel_item.module.css';
import {ChannelStates} from '@/components/channels/channel_states';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Badge} from '@/components/kit/badge';
import {IntlText} from '@/components/text/intl_text';
import {useBackgroundLoad} from '@/hooks/use_load';
import {showMainScreen} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {
    getThreadCountsInCurrentTeam,
    getViewingGlobalThreads,
    getViewingGlobalThreadsUnread,
} from '@/store/selectors/threads';
import {concatStyles} from '@/styles/class_names';
import styles from './main_sidebar.module.css';

/** The request is only made for the counts, which come with any page of threads. */
const PAGE_SIZE = 5;

/**
 * The row that opens the followed threads of the current team. Loads and shows the number of unread mentions in them.
 */
export function ThreadsSidebarEntry() {
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    const isUnreads = useSelector(getViewingGlobalThreadsUnread);
    const counts = useSelector(getThreadCountsInCurrentTeam);
    const isUnread = (counts?.total_unread_threads ?? 0) > 0;
    const isSelected = useSelector(getViewingGlobalThreads);

    useBackgroundLoad({
        key: `thread counts of team ${teamId}`,
        run: getThreads(userId, teamId, {perPage: PAGE_SIZE, unread: isUnreads}),
    });

    // The app's badge goes on counting the threads of a team after another one was opened.
    useEffect(() => () => dispatch(completeUnreadThreads(teamId)), [dispatch, teamId]);

    const open = () => {
        showMainScreen();
        dispatch(handleViewingGlobalThreadsScreen());
    };
    return (
        <div className={styles.threads}>
            <button
                type="button"
                className={concatStyles('row', rowStyles.channel, isUnread && rowStyles.unread)}
                aria-current={isSelected ? 'page' : undefined}
                data-testid="threads_sidebar_entry"
                onClick={open}
            >
                <OrvicIcon name="message-text-outline" />
                <span className="row-text line">
                    <IntlText id="threads" />
                </span>
                <ChannelStates isUnread={isUnread && !counts?.total_unread_mentions} />
                <Badge count={counts?.total_unread_mentions ?? 0} />
            </button>
        </div>
    );
}
