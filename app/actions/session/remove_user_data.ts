import {clear} from '@platform/app_storage';
import {clearCookies} from '@platform/cookies';
import {appVersion, buildNumber, deviceLocales} from '@platform/device';
import {deleteDraftFiles, deleteFileCache} from '@platform/file_cache';
import {clearNotifications} from '@platform/local_notifications';
import {unsubscribeFromPush} from '@platform/push';
import {deleteShare, findUnfinishedShares} from '@platform/shared_content';
import {loadedTeamsOf} from '@/actions/channels/loaded_teams';
import {openedChannelOf} from '@/actions/channels/opened_channel';
import {close as closeWebSocket} from '@/actions/live/close_connection';
import {setupPermanentSidebar} from '@/actions/server/device';
import {analytics} from '@/analytics';
import {initialState} from '@/store/initial_state';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {forgetLink} from './kept_link';

type Step = () => unknown;

/** Runs one step. A failure must not keep the following steps from running. */
async function attempt(step: Step): Promise<unknown> {
    try {
        return await step();
    } catch {
        return undefined;
    }
}

/** Deletes the cookies that scripts can read. Ignores a failure. */
export const clearCookiesAndWebData = () => attempt(clearCookies);

/** Removes what the user leaves on the device outside the store. */
const steps: Step[] = [() => analytics.reset(), deleteFileCache, clearNotifications];

/** Deletes what other apps have shared into this one and the user has not sent. */
const deleteShares = async (userId: string) =>
    Promise.all((await findUnfinishedShares(userId)).map(id => deleteShare(id)));

/** Removes what stays on the device if the session has only expired. */
const removeUnsent = (userId: string) =>
    Promise.all([() => deleteDraftFiles(userId), () => deleteShares(userId), forgetLink].map(attempt));

/** The state for the next user. It keeps the device's data, the last server URL and a link that waits for a sign-in. */
function createFreshState(state: GlobalState): GlobalState {
    const {device, views} = state;
    return {
        ...initialState,
        app: {build: buildNumber, version: appVersion, previousVersion: appVersion},
        device,
        views: {
            ...initialState.views,
            i18n: {locale: deviceLocales()[0] ?? ''},
            root: {
                ...initialState.views.root,
                hydrationComplete: true,
                // A link opened while nobody was signed in belongs to the user who signs in next.
                deepLinkURL: getCurrentUserId(state) ? '' : views.root.deepLinkURL,
            },
            selectServer: {serverUrl: views.selectServer.serverUrl},
        },
    };
}

/** Resets the store for the next user. The device's data and the URL of the server stay. */
export const clearStore = (): Thunk => (dispatch, getState, services) => {
    // The posts and channels of the next user are not loaded yet.
    openedChannelOf(services).loadedId = '';
    loadedTeamsOf(services).clear();
    dispatch({type: 'offline_store_purge', data: createFreshState(getState())});
};

/** Clears the device's small storage and the store. */
export const resetState = (): Thunk<Promise<void>> => async dispatch => {
    await attempt(clear);
    await dispatch(setupPermanentSidebar());
    dispatch(clearStore());
    // The next server may not allow analytics.
    await attempt(() => analytics.stop());
};

/**
 * Disconnects, and removes everything that the user leaves on the device. With `keepsDrafts`, the files of drafts,
 * unsent shares and the link that has opened the tab stay for the user's next sign-in. If somebody has signed in in
 * another tab, the new session stays.
 */
export const removeUserData =
    (keepsDrafts = false): Thunk<Promise<void>> =>
    async (dispatch, getState, {credentials}) => {
        const removal = keepsDrafts ? undefined : removeUnsent(getCurrentUserId(getState()));
        dispatch(closeWebSocket());
        const isReplaced = (await attempt(() => credentials.removeAppCredentials())) === false;
        if (!isReplaced) {
            // Not awaited, because some browsers may need the network for it.
            attempt(unsubscribeFromPush);
        }
        // Clearing the store also reloads the share pages in other tabs, which close if their share is deleted.
        await Promise.all([removal, ...steps.map(attempt)]);
        if (isReplaced) {
            // Somebody signed in in another tab: cookies and the small storage belong to the new session.
            dispatch(clearStore());
            return;
        }
        await clearCookiesAndWebData();
        await dispatch(resetState());
    };
