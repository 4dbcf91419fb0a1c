import {createRoot} from 'react-dom/client';
import type {AppStore} from '@/store/store';
import {AlertHost} from './alert_host';
import {NavigationHost} from './host';
import {ScreenRoot} from './screen_root';
import {ToastHost} from './toast';

/**
 * Puts the screens on the page. They show what is opened from now on, and what has been opened already. A screen that
 * fails leaves the others standing.
 */
export function registerScreens(store: AppStore, onFailure: (error: unknown) => void): void {
    const page = document.getElementById('root');
    if (!page) {
        throw new Error('The page has no place for the app.');
    }
    createRoot(page, {onCaughtError: onFailure}).render(
        <ScreenRoot store={store}>
            <NavigationHost />
            <AlertHost />
            <ToastHost />
        </ScreenRoot>,
    );
}
