/*
 * Lists the user's teams in a page that stays rendered while it is hidden. The rows handle their
 * own presses, so the page only decides on their order and on the button for joining other teams.
 */
import {IconButton} from '@/components/kit/buttons/icon_button';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {removeProtocol} from '@/model/links';
import {showModal} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getCurrentUrl} from '@/store/selectors/config';
import {getJoinableTeamIds} from '@/store/selectors/other_teams';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getMySortedTeamIds} from '@/store/selectors/teams';
import styles from './main_sidebar.module.css';
import {TeamsListItem} from './teams_list_item';

/** The teams of the user, on the page beside the channels, with a button to join others if there are any. */
export function TeamsPage({isShown}: {isShown: boolean}) {
    const text = useText();
    // The locale is passed along because the order of the teams depends on it.
    const teamIds = useSelector(state => getMySortedTeamIds(state, getCurrentLocale(state)));
    // Selects a boolean and not the ids, so the page renders again only when the answer changes,
    // not when a third joinable team follows a second.
    const hasOthers = useSelector(state => getJoinableTeamIds(state).length > 0);
    const currentUrl = removeProtocol(useSelector(getCurrentUrl));

    const showOthers = () =>
        showModal(
            'SelectTeam',
            {id: 'mobile.routes.selectTeam'},
            {currentUrl},
            {topBar: {leftButtons: [{id: 'close-teams', icon: 'close'}]}},
        );
    // `inert` keeps focus and presses away from the page while it is hidden. The negative
    // `tabIndex` lets code focus the section without making it a stop for the Tab key.
    return (
        <section className={styles.page} aria-label={text('mobile.drawer.teamsTitle')} tabIndex={-1} inert={!isShown}>
            <header className={styles.top}>
                <h2 className="bar-title line">
                    <IntlText id="mobile.drawer.teamsTitle" />
                </h2>
                {hasOthers && (
                    <IconButton
                        icon="plus"
                        className={styles.endButton}
                        label={text('mobile.routes.selectTeam')}
                        onPress={showOthers}
                        testID="teams_list.more"
                    />
                )}
            </header>
            <ul className={styles.teams}>
                {teamIds.map(id => (
                    <li key={id}>
                        <TeamsListItem teamId={id} />
                    </li>
                ))}
            </ul>
        </section>
    );
}
