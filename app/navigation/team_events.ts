import {AppEventEmitter} from '@/model/events';
import {removeProtocol} from '@/model/links';
import {getCurrentUrl} from '@/store/selectors/config';
import type {AppStore} from '@/store/store';
import {resetToChannel, resetToTeams} from './helpers';
import {Navigation} from './service';
import type {ScreenOptions} from './types';

/** What a user gets to see for whom there is no team to show. */
const TEAMS_PAGES = ['SelectTeam', 'ErrorTeamsList'];

/** The roots from which a user without teams is led elsewhere. */
const ANSWERED_FROM = ['Channel', 'SelectServer', ...TEAMS_PAGES];

const getRoot = (): string => Navigation.getState().layers[0]?.screens[0]?.name ?? '';

/** Leads a user elsewhere who belongs to no team, or whose teams can't be loaded, and back as soon as there is a team. */
export function answerTeamEvents(store: AppStore): () => void {
    const navigateToTeamsPage = (name: 'SelectTeam' | 'ErrorTeamsList') => {
        if (getRoot() === name || !ANSWERED_FROM.includes(getRoot())) {
            return;
        }
        const options: ScreenOptions = {
            topBar: {rightButtons: [{id: 'logout', text: {id: 'sidebar_right_menu.logout'}}]},
        };
        if (name === 'SelectTeam') {
            const currentUrl = removeProtocol(getCurrentUrl(store.getState()));
            resetToTeams(name, {id: 'mobile.routes.selectTeam'}, {currentUrl, userWithoutTeams: true}, options);
        } else {
            resetToTeams(name, '', {}, options);
        }
    };
    const stops = [
        AppEventEmitter.on('NAVIGATION_NO_TEAMS', () => navigateToTeamsPage('SelectTeam')),
        AppEventEmitter.on('NAVIGATION_ERROR_TEAMS', () => navigateToTeamsPage('ErrorTeamsList')),
        AppEventEmitter.on('NAVIGATION_HAS_TEAM', () => {
            if (TEAMS_PAGES.includes(getRoot())) {
                resetToChannel({disableTermsModal: true});
            }
        }),
    ];
    return () => {
        for (const stop of stops) {
            stop();
        }
    };
}
