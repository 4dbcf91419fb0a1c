/*
 * Draws one row in the list of teams and switches to its team when pressed. The row reads its
 * badge count and whether it is the current team from the store, and `TeamRow` does the layout.
 */
import {letTypeAhead} from '@platform/typed_ahead';
import {useState} from 'react';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Badge} from '@/components/kit/badge';
import {TeamRow} from '@/components/teams/team_row';
import {removeProtocol} from '@/model/links';
import {showMainScreen} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUrl} from '@/store/selectors/config';
import {getCurrentTeamId} from '@/store/selectors/current';
import {makeGetBadgeCountForTeamId} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import styles from './main_sidebar.module.css';

/** A team with the badge for its unread messages. A press makes it the current team, and shows the main screen. */
export function TeamsListItem({teamId}: {teamId: string}) {
    const dispatch = useDispatch();
    // React calls the function passed to `useState` once per mounted row, so each row keeps one
    // selector of its own. Calling it in the render would make a new selector every time.
    const [getBadgeCount] = useState(makeGetBadgeCountForTeamId);
    const count = useSelector(state => getBadgeCount(state, teamId));
    const currentUrl = removeProtocol(useSelector(getCurrentUrl));
    const isCurrent = useSelector(getCurrentTeamId) === teamId;
    const staysInThreads = useSelector(getViewingGlobalThreads);

    // A press on the current team only leads back to the main screen, without a team change.
    const select = () => {
        showMainScreen();
        if (!isCurrent) {
            // The list of threads has no text box.
            if (!staysInThreads) {
                // No promise is passed here, unlike for a pressed channel that must be joined
                // first.
                letTypeAhead();
            }
            dispatch(handleTeamChange(teamId));
        }
    };
    return (
        <TeamRow
            teamId={teamId}
            currentUrl={currentUrl}
            badge={<Badge count={count} className={styles.badge} />}
            aria-current={isCurrent}
            trailing={isCurrent && <OrvicIcon name="check" />}
            onPress={select}
            testID={`teams_list.${teamId}`}
        />
    );
}
