import {comesFromShare, deleteShare, findClosedShares, onReturnToApp, openShare} from '@platform/shared_content';
import {loadText} from '@/i18n/locales';
import {AppEventEmitter} from '@/model/events';
import {Alert} from '@/navigation/alert';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import type {AppStore, Persistor} from '@/store/store';
import {waitForState} from '@/store/wait_for_state';

/** The ids of the shares whose question is open. It stays open while another share page covers the app. */
const offered = new Set<string>();

async function offerShare(store: AppStore, persistor: Persistor): Promise<void> {
    // After signing in, the first channel opens a little later. Until then, the user may sign out, which deletes the
    // shares.
    await waitForState(store, getCurrentChannelId);
    const closed = await findClosedShares(getCurrentUserId(store.getState()));
    const ids = closed.filter(share => !offered.has(share));
    const id = ids.find(comesFromShare) ?? ids[0];
    if (!id) {
        return;
    }
    const open = async () => {
        offered.delete(id);
        // The share page reads the user's teams and channels from the storage.
        await persistor.flush();
        openShare(id);
    };
    if (comesFromShare(id)) {
        await open();
        return;
    }
    offered.add(id);
    const text = await loadText(getCurrentLocale(store.getState()));
    Alert.alert(
        text('mobile.extension.title'),
        text('mobile.share_extension.unfinished'),
        [
            {text: text('mobile.channel_info.alertNo'), style: 'destructive', onPress: () => deleteShare(id)},
            {text: text('mobile.channel_info.alertYes'), onPress: open},
        ],
        {cancelable: false},
    );
}

/**
 * Waits until the user's data is loaded, and then reopens the share page if a share was not sent. Asks first, unless
 * the share page has sent the user here to sign in. The answer "no" deletes the share. Asks again for the next share when
 * the user returns from a share page.
 */
export function resumeShare(store: AppStore, persistor: Persistor): void {
    const stop = AppEventEmitter.on('user_loaded', () => {
        stop();
        offerShare(store, persistor);
        onReturnToApp(() => offerShare(store, persistor));
    });
}
