import {pasteAsTyped} from '@platform/clipboard';
import type {Credentials} from '@platform/credentials';
import {deleteFileCache, deleteServedFiles} from '@platform/file_cache';
import {keepStoredData, onMissingFile, registerServiceWorker} from '@platform/installation';
import {hideFocusRingAfterTouch, removeUnusedCarets, watchKeyboard} from '@platform/keyboard';
import {preventForbiddenCopying} from '@platform/managed_config';
import {takeInitialURL} from '@platform/opened_links';
import {markPageZoom} from '@platform/page_zoom';
import {ignoreDroppedFiles} from '@platform/pick_files';
import {getInitialNotification, onNotification} from '@platform/push';
import {ignoreRepeatedClicks} from '@platform/repeated_clicks';
import {correctTapTargets} from '@platform/tap_target';
import {followCaret} from '@platform/text_area';
import {watchTextBoxes} from '@platform/text_boxes';
import {watchTypedAhead} from '@platform/typed_ahead';
import {watchTyping} from '@platform/typing';
import {configureAnalytics} from '@/actions/server/analytics';
import {getDataRetentionPolicy} from '@/actions/server/data_retention';
import {registerForPush} from '@/actions/server/device';
import {withRetry} from '@/actions/server_call';
import {readSession} from '@/actions/session/credentials_store';
import {forgetLink, getKeptLink, keepLink} from '@/actions/session/kept_link';
import {loadMe} from '@/actions/session/load_me';
import {logout} from '@/actions/session/logout';
import {clearStore} from '@/actions/session/remove_user_data';
import {untilAnswered} from '@/actions/until_answered';
import type {NotificationPayload} from '@/model/notifications';
import {resetToChannel, resetToSelectServer} from '@/navigation/helpers';
import {registerScreens} from '@/navigation/register_screens';
import {prepareScreen} from '@/navigation/registry';
import {componentDidAppearListener, componentDidDisappearListener} from '@/navigation/screen_listeners';
import {Navigation} from '@/navigation/service';
import {navigateToTeamsPage} from '@/navigation/team_pages';
import {PerfMarkerRecorder} from '@/performance_markers';
import {RuntimeState} from '@/runtime_state';
import {listValues} from '@/services';
import {captureScriptException} from '@/store/crash_reporting';
import {createKeyValueStorageAdapter} from '@/store/persistence/storage_adapter';
import {getCurrentUserId} from '@/store/selectors/current';
import {configureStore, waitForHydration} from '@/store/store';
import {getStore} from '@/store/store_holder';
import {validatePreviousVersion} from '@/utils/version';
import {AppErrorHandler} from './app_error_handler';
import {AppLifecycleHandler} from './app_lifecycle_handler';
import {appServices} from './app_services';
import {announceSignIns, followSignIns} from './follow_sign_ins';
import {ManagedConfigService} from './managed_config_service';
import {keepPlaceOfTab} from './place_of_tab';
import {reloadWhenIdle} from './reload';
import {showStorageError} from './storage_error';
import {resumeShare} from './unfinished_share';

/** Loaded on demand, as most starts have nothing to do with notifications. */
const loadNotifications = () => import('./push_notifications');

/**
 * Deletes stored content that does not belong to the user of the stored session. This happens when two users sign in in
 * different tabs, or when the app is closed while it signs out.
 */
function forgetOtherUser(userId: string): void {
    const {dispatch, getState} = getStore();
    const storedUserId = getCurrentUserId(getState());
    if (storedUserId && storedUserId !== userId) {
        dispatch(clearStore());
        deleteFileCache();
    }
}

/** Loads the signed-in user's data. Without stored data to show meanwhile, a failure is shown at once. */
async function loadUser(): Promise<void> {
    const {dispatch, getState} = getStore();
    const isStored = getCurrentUserId(getState()) !== '';
    const {error} = await dispatch(isStored ? withRetry(loadMe(), untilAnswered()) : loadMe());
    dispatch(registerForPush());
    if (!error) {
        forgetLink();
        AppLifecycleHandler.setUserTimezone();
        dispatch(getDataRetentionPolicy());
        // Loaded on demand, because the sign-in screen doesn't need it.
        const {resumeUnsent} = await import('@/actions/drafts/resume_unsent');
        dispatch(resumeUnsent());
    } else if (!getCurrentUserId(getState()) && appServices.client.getToken()) {
        navigateToTeamsPage('ErrorTeamsList');
    }
}

/** Opens the main screen with the stored data, and updates that. Signs out if an invalid version has stored it. */
function openMainScreen(): void {
    const store = getStore();
    const {previousVersion} = store.getState().app;
    if (validatePreviousVersion(previousVersion ?? '')) {
        resetToChannel();
        loadUser();
        store.dispatch(configureAnalytics());
    } else {
        captureScriptException(new Error(`Previous app version "${previousVersion}" is invalid.`), false, store);
        // With an empty reason, the drafts are kept and no message is shown.
        store.dispatch(logout(false, ''));
    }
}

/** Returns the link that has opened this tab, also after a reload if the server hasn't confirmed the session since. */
function findLink(userId: string): string {
    const url = takeInitialURL();
    if (url) {
        keepLink(userId, url);
    }
    return url || getKeptLink(userId);
}

/** Opens the first screen: the main screen with stored credentials, else the sign-in. */
function launchApp(credentials?: Credentials | null, notification?: NotificationPayload): void {
    const store = getStore();
    RuntimeState.appStarted = true;
    waitForHydration(store, async () => {
        const userId = credentials ? readSession(credentials).userId : '';
        forgetOtherUser(userId);
        AppLifecycleHandler.onDeepLink(findLink(userId));
        if (!credentials) {
            resetToSelectServer(ManagedConfigService.allowOtherServers);
        } else if (await appServices.credentials.hasLostCookies(credentials)) {
            // With an empty reason, the drafts are kept and no message is shown.
            store.dispatch(logout(false, ''));
        } else if (notification && !notification.userInfo?.local && getCurrentUserId(store.getState())) {
            const {startFromNotification} = await loadNotifications();
            await store.dispatch(startFromNotification(notification, openMainScreen));
        } else {
            openMainScreen();
        }
        PerfMarkerRecorder.startSinceLaunch(credentials ? 'Launch on Channel Screen' : 'Launch on Server Screen');
    });
}

/** Starts loading the screen that will probably come first. */
async function prepareFirstScreen(): Promise<void> {
    const url = await appServices.credentials.getCurrentServerUrl().catch(() => null);
    await prepareScreen(url ? 'Channel' : 'SelectServer');
}

/**
 * Starts the app: opens the storage, renders the screens, chooses the first one and handles notifications. On a managed
 * device, the screens may stay covered until the user is authenticated. If the storage can't be opened, shows only an
 * error message.
 */
export async function startApp(): Promise<void> {
    // Everything that can be read or loaded in parallel begins before the first `await`.
    const firstScreen = prepareFirstScreen();
    const credentials = appServices.credentials.readAppCredentials();
    const notification = getInitialNotification<NotificationPayload>().catch(() => undefined);
    removeUnusedCarets();
    followCaret();
    markPageZoom();
    hideFocusRingAfterTouch();
    watchKeyboard();
    watchTyping();
    watchTextBoxes();
    watchTypedAhead();
    correctTapTargets();
    ignoreRepeatedClicks();
    ignoreDroppedFiles();
    preventForbiddenCopying();
    pasteAsTyped();
    Navigation.onScreenAppeared(componentDidAppearListener);
    Navigation.onScreenDisappeared(componentDidDisappearListener);

    // Without its session, the app would show the sign-in screen, which removes the session for good.
    const storage = await Promise.all([createKeyValueStorageAdapter(), credentials])
        .then(([adapter]) => adapter)
        .catch(showStorageError);
    if (!storage) {
        return;
    }
    const {store, persistor} = configureStore(storage, appServices);
    if (import.meta.env.DEV) {
        // For the browser's console.
        Object.assign(globalThis, {store, services: appServices, Navigation, listValues});
    }
    waitForHydration(store, () => keepPlaceOfTab(store));
    followSignIns(store);
    announceSignIns(store, persistor);
    onMissingFile(() => reloadWhenIdle(store));
    storage.documents?.onUpgrade(() => reloadWhenIdle(store, {whenHidden: true}));
    resumeShare(store, persistor);
    AppLifecycleHandler.configure({launchApp});
    onNotification<NotificationPayload>(async (event, payload) => {
        const handlers = await loadNotifications();
        // Until the stored state is restored, the store has no user, and the handler would ignore the notification.
        waitForHydration(store, () => store.dispatch(handlers[event](payload)));
    });
    registerScreens(store, (error, isFatal) => {
        console.error(error);
        AppErrorHandler.errorHandler(error, isFatal);
    });
    await ManagedConfigService.handleManagedConfig();

    const {inAppPinCode, jailbreakProtection} = ManagedConfigService;
    if (inAppPinCode) {
        ManagedConfigService.handleAuthentication();
    }
    launchApp(await credentials, await notification);
    // This downloads all files of the app, so it waits until the first screen is loaded.
    firstScreen.then(registerServiceWorker).catch(() => undefined);
    firstScreen.then(deleteServedFiles).catch(() => undefined);
    keepStoredData().catch(() => undefined);
    if (jailbreakProtection) {
        ManagedConfigService.checkIfDeviceIsTrusted();
    }
}
