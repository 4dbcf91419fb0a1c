import {currentAppState, onAppStateChange} from '@platform/app_state';
import {isPickingFiles} from '@platform/pick_files';
import {isUploading} from '@platform/upload';
import {getJoinedChannelId} from '@/store/selectors/calls';
import {getProfileImageUri} from '@/store/selectors/views';
import type {AppStore} from '@/store/store';

/**
 * Reloads the page for a new version of the app, once that interrupts no call and no upload. With `whenHidden`, also
 * waits until the user leaves the app. Drafts are saved, as whenever a page is closed.
 */
export function reloadWhenIdle({getState, subscribe}: AppStore, {whenHidden = false} = {}): void {
    const reloadIfIdle = () => {
        const state = getState();
        const isBusy = getJoinedChannelId(state) || getProfileImageUri(state) || isUploading() || isPickingFiles();
        if (!isBusy && !(whenHidden && currentAppState() === 'active')) {
            stopWaiting();
            stopListening();
            location.reload();
        }
    };
    const stopWaiting = subscribe(reloadIfIdle);
    const stopListening = onAppStateChange(reloadIfIdle);
    reloadIfIdle();
}
