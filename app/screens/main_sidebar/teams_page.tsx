import {useState} from 'react';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Badge} from '@/components/kit/badge';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {TeamRow} from '@/components/teams/team_row';
import {IntlText} from '@/components/text/intl_text';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import {removeProtocol} from '@/model/links';
import {showMainScreen, showModal} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUrl} from '@/store/selectors/config';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getJoinableTeamIds, getMySortedTeamIds, makeGetBadgeCountForTeamId} from '@/store/selectors/teams';
import styles from './main_sidebar.module.css';

function TeamsListItem({teamId, onSelect}: {teamId: string; onSelect: () => void}) {
    const press = useSinglePress();
    const dispatch = useDispatch();
    const [getBadgeCount] = useState(makeGetBadgeCountForTeamId);
    const count = useSelector(state => getBadgeCount(state, teamId));
    const currentUrl = removeProtocol(useSelector(getCurrentUrl));
    const isCurrent = useSelector(getCurrentTeamId) === teamId;

    const select = () => {
        showMainScreen();
        onSelect();
        if (!isCurrent) {
            dispatch(handleTeamChange(teamId));
        }
    };
    return (
        <TeamRow
            teamId={teamId}
            currentUrl={currentUrl}
            badge={<Badge count={count} className={styles.badge} />}
            trailing={isCurrent && <OrvicIcon name="check" />}
            onPress={() => press(select)}
            testID={`teams_list.${teamId}`}
        />
    );
}

/** The teams of the user, on the page beside the channels. */
export function TeamsPage({isShown, onSelect}: {isShown: boolean; onSelect: () => void}) {
    const text = useText();
    const press = useSinglePress();
    const teamIds = useSelector(state => getMySortedTeamIds(state, getCurrentLocale(state)));
    const hasOthers = useSelector(state => getJoinableTeamIds(state).length > 0);
    const currentUrl = removeProtocol(useSelector(getCurrentUrl));

    const showOthers = () =>
        showModal(
            'SelectTeam',
            {id: 'mobile.routes.selectTeam'},
            {currentUrl},
            {topBar: {leftButtons: [{id: 'close-teams', icon: 'close'}]}},
        );
    return (
        <section className={styles.page} inert={!isShown}>
            <header className={styles.top}>
                <h2 className="bar-title line">
                    <IntlText id="mobile.drawer.teamsTitle" />
                </h2>
                {hasOthers && (
                    <IconButton
                        icon="plus"
                        className={styles.endButton}
                        label={text('mobile.routes.selectTeam')}
                        onPress={() => press(showOthers)}
                        testID="teams_list.more"
                    />
                )}
            </header>
            <ul className={styles.teams}>
                {teamIds.map(id => (
                    <li key={id}>
                        <TeamsListItem teamId={id} onSelect={onSelect} />
                    </li>
                ))}
            </ul>
        </section>
    );
}
