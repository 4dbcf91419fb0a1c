import {saveStartColor} from '@platform/start_color';
import {colorStatusBar} from '@platform/status_bar';
import {createRoot} from 'react-dom/client';
import {AppEventEmitter} from '@/model/events';
import type {Theme} from '@/model/themes/types';
import {getTheme} from '@/store/selectors/settings/theme';
import type {AppStore} from '@/store/store';
import {showTheme} from '@/styles/theme';
import {Alert, closeAlertsOfUser} from './alert';
import {Announcer} from './announcer';
import {AlertHost} from './host/alert_host';
import {FailureContext, type FailureHandler} from './host/boundary';
import {NavigationHost} from './host/navigation_host';
import {ScreenRoot} from './host/screen_root';
import {syncPermanentSidebar} from './permanent_sidebar';
import {Navigation} from './service';
import {navigateToTeamsPage} from './team_pages';
import {ToastHost} from './toast';

/**
 * Applies the user's theme to the page. It subscribes first, so that no component is rendered with an outdated theme.
 * Until the stored theme is known, alerts have the default one.
 */
function syncTheme(store: AppStore): void {
    showTheme(getTheme(store.getState()));
    let shown: Theme | undefined;
    let resetStatusBar: (() => void) | undefined;
    const applyTheme = () => {
        const state = store.getState();
        const theme = getTheme(state);
        if (theme !== shown && state.views.root.hydrationComplete) {
            shown = theme;
            showTheme(theme);
            resetStatusBar?.();
            resetStatusBar = colorStatusBar(theme.sidebarHeaderBg);
            saveStartColor(theme.sidebarBg);
        }
    };
    store.subscribe(applyTheme);
    applyTheme();
}

/** Closes what the next user of the device must not read. The screens follow once the data is removed. */
function closeMessagesToUser(): void {
    Navigation.dismissAllOverlays();
    closeAlertsOfUser();
}

/** Handles the events with which actions change screens. */
function handleNavigationEvents(): void {
    AppEventEmitter.on('NAVIGATION_NO_TEAMS', () => navigateToTeamsPage('SelectTeam'));
    AppEventEmitter.on('NAVIGATION_ERROR_TEAMS', () => navigateToTeamsPage('ErrorTeamsList'));
    // The banner can't listen itself: in a burst of notifications, the next one comes before it is rendered.
    AppEventEmitter.on('NAVIGATION_SHOW_OVERLAY', () => Navigation.dismissAllOverlays());
    AppEventEmitter.on('USER_CHANGED', closeMessagesToUser);
    AppEventEmitter.on('NAVIGATION_RESET', reason => {
        closeMessagesToUser();
        if (reason) {
            Alert.alert('', reason);
        }
    });
}

/**
 * Renders the open screens, the alerts and the toasts. From then on, applies the user's theme, docks the channel
 * sidebar where it fits, and handles the events with which actions change screens. `onFailure` gets rendering errors.
 */
export function registerScreens(store: AppStore, onFailure: FailureHandler): void {
    const page = document.getElementById('root');
    if (!page) {
        throw new Error('The page lacks the element "root".');
    }
    syncTheme(store);
    syncPermanentSidebar(store);
    handleNavigationEvents();
    createRoot(page).render(
        <FailureContext value={onFailure}>
            <ScreenRoot store={store}>
                <NavigationHost />
                <AlertHost />
                <ToastHost />
                <Announcer />
            </ScreenRoot>
        </FailureContext>,
    );
}
