import {colorStatusBar} from '@platform/status_bar';
import {createRoot} from 'react-dom/client';
import type {Theme} from '@/model/themes/types';
import {getTheme} from '@/store/selectors/settings/theme';
import type {AppStore} from '@/store/store';
import {showTheme} from '@/styles/theme';
import {AlertHost} from './host/alert_host';
import {FailureContext} from './host/boundary';
import {NavigationHost} from './host/navigation_host';
import {ScreenRoot} from './host/screen_root';
import {ToastHost} from './toast';

/** Keeps the page in the user's theme. It listens before any component does, so that none is drawn in an older one. */
function followTheme(store: AppStore): void {
    let shown: Theme | undefined;
    let giveBack: (() => void) | undefined;
    const follow = () => {
        const theme = getTheme(store.getState());
        if (theme !== shown) {
            shown = theme;
            showTheme(theme);
            giveBack?.();
            giveBack = colorStatusBar(theme.sidebarHeaderBg);
        }
    };
    store.subscribe(follow);
    follow();
}

/**
 * Puts the screens on the page. They show what is opened from now on, and what has been opened already. A screen that
 * fails leaves the others standing.
 */
export function registerScreens(store: AppStore, onFailure: (error: unknown) => void): void {
    const page = document.getElementById('root');
    if (!page) {
        throw new Error('The page has no place for the app.');
    }
    followTheme(store);
    createRoot(page).render(
        <FailureContext value={onFailure}>
            <ScreenRoot store={store}>
                <NavigationHost />
                <AlertHost />
                <ToastHost />
            </ScreenRoot>
        </FailureContext>,
    );
}
