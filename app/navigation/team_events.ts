import {getLocaleFromLanguage, getTextIn, loadTranslations} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';
import {AppEventEmitter} from '@/model/events';
import {removeProtocol} from '@/model/links';
import {getCurrentUrl} from '@/store/selectors/config';
import {getCurrentLocale} from '@/store/selectors/i18n';
import type {AppStore} from '@/store/store';
import {resetToTeams} from './helpers';
import {Navigation} from './service';

/** The roots from which a user without teams is led elsewhere. */
const ANSWERED_FROM = ['Channel', 'SelectServer'];

/** Opens what a user gets to see who belongs to no team, or whose teams can't be loaded. */
export function answerTeamEvents(store: AppStore): () => void {
    const navigateToTeamsPage = async (name: 'SelectTeam' | 'ErrorTeamsList') => {
        const locale = getLocaleFromLanguage(getCurrentLocale(store.getState()));
        await loadTranslations(locale);
        if (!ANSWERED_FROM.includes(Navigation.getState().layers[0]?.screens[0]?.name ?? '')) {
            return;
        }
        const text = (id: MessageId) => getTextIn(locale, id);
        const options = {topBar: {rightButtons: [{id: 'logout', text: text('sidebar_right_menu.logout')}]}};
        if (name === 'SelectTeam') {
            const currentUrl = removeProtocol(getCurrentUrl(store.getState()));
            resetToTeams(name, text('mobile.routes.selectTeam'), {currentUrl, userWithoutTeams: true}, options);
        } else {
            resetToTeams(name, '', {}, options);
        }
    };
    const stops = [
        AppEventEmitter.on('NAVIGATION_NO_TEAMS', () => navigateToTeamsPage('SelectTeam')),
        AppEventEmitter.on('NAVIGATION_ERROR_TEAMS', () => navigateToTeamsPage('ErrorTeamsList')),
    ];
    return () => {
        for (const stop of stops) {
            stop();
        }
    };
}
