import type {Credentials} from '@platform/credentials';
import {deleteFileCache} from '@platform/file_cache';
import {keepAppOnDevice} from '@platform/installation';
import {dropCaretsLeftBehind} from '@platform/keyboard';
import {takeInitialURL} from '@platform/opened_links';
import {onPushMessage, takeLaunchingNotification} from '@platform/push';
import {coverScreens} from '@platform/screen_cover';
import {configureAnalytics} from '@/actions/server/analytics';
import {registerForPush} from '@/actions/server/device';
import {withRetry} from '@/actions/server_call';
import {setDeepLinkURL} from '@/actions/session/app_state';
import {readSession} from '@/actions/session/credentials_store';
import {loadMe} from '@/actions/session/load_me';
import {logout} from '@/actions/session/logout';
import {clearStore} from '@/actions/session/remove_user_data';
import {untilNextResync} from '@/actions/until_answered';
import {AppEventEmitter} from '@/model/events';
import type {NotificationPayload} from '@/model/notifications';
import {resetToChannel, resetToSelectServer} from '@/navigation/helpers';
import {registerScreens} from '@/navigation/register_screens';
import {prepareScreen} from '@/navigation/registry';
import {componentDidAppearListener, componentDidDisappearListener} from '@/navigation/screen_listeners';
import {Navigation} from '@/navigation/service';
import {PerfMarkerRecorder} from '@/performance_markers';
import {RuntimeState} from '@/runtime_state';
import {captureScriptException} from '@/store/crash_reporting';
import {createKeyValueStorageAdapter} from '@/store/persistence/storage_adapter';
import {getCurrentUserId} from '@/store/selectors/current';
import {configureStore, waitForHydration} from '@/store/store';
import {getStore} from '@/store/store_holder';
import {validatePreviousVersion} from '@/utils/version';
import {AppErrorHandler} from './app_error_handler';
import {AppLifecycleHandler} from './app_lifecycle_handler';
import {appServices} from './app_services';
import {ManagedConfigService} from './managed_config_service';
import {showStorageError} from './storage_error';

/** Most starts have nothing to do with a notification, so what answers one comes later. */
const loadNotifications = () => import('./push_notifications');

/** Two tabs can have signed in two users: what is stored need not belong to the one whose session it is. */
function forgetOtherUser(credentials: Credentials): void {
    const {dispatch, getState} = getStore();
    const storedUserId = getCurrentUserId(getState());
    if (storedUserId && storedUserId !== readSession(credentials).userId) {
        dispatch(clearStore());
        deleteFileCache();
    }
}

/** Opens the first screen: the user's channel, or the way to sign in. */
function launchApp(credentials?: Credentials | null, notification?: NotificationPayload): void {
    const store = getStore();
    RuntimeState.appStarted = true;
    waitForHydration(store, async () => {
        if (credentials) {
            forgetOtherUser(credentials);
        }
        const link = takeInitialURL();
        if (link) {
            store.dispatch(setDeepLinkURL(link));
        }
        if (credentials) {
            if (notification && getCurrentUserId(store.getState())) {
                const {beginWithNotification} = await loadNotifications();
                await store.dispatch(beginWithNotification(notification));
            }
            openSession();
        } else {
            resetToSelectServer(ManagedConfigService.allowOtherServers);
        }
        PerfMarkerRecorder.startSinceLaunch(credentials ? 'Launch on Channel Screen' : 'Launch on Server Screen');
    });
}

/**
 * Brings up to date what is stored. Without a stored user there is nothing to show until the server answers: whoever waits
 * learns that it did not.
 */
async function loadUser(): Promise<void> {
    const {dispatch, getState} = getStore();
    const isStored = getCurrentUserId(getState()) !== '';
    const {error} = await dispatch(isStored ? withRetry(loadMe(), dispatch(untilNextResync())) : loadMe());
    dispatch(registerForPush());
    if (error && !getCurrentUserId(getState()) && appServices.client.getToken()) {
        AppEventEmitter.emit('NAVIGATION_ERROR_TEAMS');
    }
}

/** Shows what is stored at once; the server's answers follow. */
function openSession(): void {
    const store = getStore();
    const {previousVersion} = store.getState().app;
    if (validatePreviousVersion(previousVersion ?? '')) {
        resetToChannel();
        loadUser();
        store.dispatch(configureAnalytics());
    } else {
        captureScriptException(new Error(`Previous app version "${previousVersion}" is invalid.`), false, store);
        store.dispatch(logout());
    }
}

/** Who is remembered will most likely see their channels, everyone else the way to sign in. */
async function prepareFirstScreen(): Promise<void> {
    const url = await appServices.credentials.getCurrentServerUrl().catch(() => null);
    await prepareScreen(url ? 'Channel' : 'SelectServer');
}

/** Builds the app. Whatever can be read or loaded by itself is under way before the first wait. */
export async function startApp(): Promise<void> {
    const firstScreen = prepareFirstScreen();
    const reading = appServices.credentials.getAppCredentials();
    const notification = takeLaunchingNotification<NotificationPayload>().catch(() => undefined);
    dropCaretsLeftBehind();
    Navigation.onScreenAppeared(componentDidAppearListener);
    Navigation.onScreenDisappeared(componentDidDisappearListener);

    const storage = await createKeyValueStorageAdapter().catch(() => undefined);
    if (!storage) {
        await showStorageError();
        return;
    }
    const {store} = configureStore(storage, appServices);
    AppLifecycleHandler.configure({launchApp});
    onPushMessage<NotificationPayload>(async (payload, tapped) => {
        const {handlePushMessage} = await loadNotifications();
        store.dispatch(handlePushMessage(payload, tapped));
    });
    registerScreens(store, error => {
        console.error(error);
        AppErrorHandler.errorHandler(error, true);
    });
    await ManagedConfigService.handleManagedConfig();

    const {inAppPinCode, jailbreakProtection} = ManagedConfigService;
    coverScreens('locked', inAppPinCode);
    launchApp(await reading, await notification);
    // Fetches all files of the app, and leaves the line to the first screen until that is there.
    firstScreen.then(keepAppOnDevice).catch(() => undefined);
    if (jailbreakProtection) {
        ManagedConfigService.checkIfDeviceIsTrusted();
    }
    if (inAppPinCode) {
        await ManagedConfigService.handleAuthentication();
    }
}
