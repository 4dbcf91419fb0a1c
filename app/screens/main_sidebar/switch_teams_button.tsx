/*
 * Draws the button that leads from the channels to the list of teams. All it shows is read from
 * the store, while the press is left to the parent through `onShowTeams`.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Badge} from '@/components/kit/badge';
import {TeamIcon} from '@/components/teams/team_icon';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getChannelDrawerBadgeCount, getCurrentTeam} from '@/store/selectors/teams';
import styles from './switch_teams_button.module.css';

/** The button that opens the list of teams. It shows the icon of the current team, and a badge for all others. */
export function SwitchTeamsButton({onShowTeams}: {onShowTeams: () => void}) {
    const text = useText();
    const teamId = useSelector(getCurrentTeamId);
    // Without a current team this is undefined, and React then leaves the description out. The
    // button's name doesn't depend on it, as that comes from the visually hidden text.
    const teamName = useSelector(state => getCurrentTeam(state)?.display_name);
    const count = useSelector(getChannelDrawerBadgeCount);
    return (
        <button
            type="button"
            className={styles.button}
            aria-description={teamName}
            data-testid="switch_teams.button"
            onClick={onShowTeams}
        >
            <OrvicIcon name="chevron-left" />
            <span className="visually-hidden">{text('mobile.drawer.teamsTitle')}</span>
            <TeamIcon teamId={teamId} small />
            <Badge count={count} className={styles.badge} />
        </button>
    );
}
