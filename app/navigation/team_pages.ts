import {removeProtocol} from '@/model/links';
import {getCurrentUrl} from '@/store/selectors/config';
import {getStore} from '@/store/store_holder';
import {resetToChannel, resetToTeams} from './helpers';
import {Navigation} from './service';
import type {ScreenOptions} from './types';

/** The screens that replace the main screen while there is no team to show. */
type TeamPage = 'SelectTeam' | 'ErrorTeamsList';

const TEAM_PAGES = ['SelectTeam', 'ErrorTeamsList'];

/** Users on other first screens, such as the sign-in screens, stay there. */
const REPLACED_SCREENS = ['Channel', 'SelectServer', ...TEAM_PAGES];

const getFirstScreen = (): string => Navigation.getState().layers[0]?.screens[0]?.name ?? '';

const OPTIONS: ScreenOptions = {topBar: {rightButtons: [{id: 'logout', text: {id: 'sidebar_right_menu.logout'}}]}};

/**
 * Replaces all screens while there is no team to show: `SelectTeam` lets the user join one, `ErrorTeamsList` says that
 * loading failed. Does nothing on sign-in screens other than `SelectServer`.
 */
export function navigateToTeamsPage(name: TeamPage): void {
    if (getFirstScreen() === name || !REPLACED_SCREENS.includes(getFirstScreen())) {
        return;
    }
    if (name === 'SelectTeam') {
        const currentUrl = removeProtocol(getCurrentUrl(getStore().getState()));
        resetToTeams(name, {id: 'mobile.routes.selectTeam'}, {currentUrl, userWithoutTeams: true}, OPTIONS);
    } else {
        resetToTeams(name, '', {}, OPTIONS);
    }
}

/** Replaces a page of `navigateToTeamsPage` by the main screen. Does nothing if none is open. */
export function leaveTeamsPage(): void {
    if (TEAM_PAGES.includes(getFirstScreen())) {
        resetToChannel();
    }
}
