import * as appState from '@platform/app_state';
import {isTablet, onWindowResize, windowSize} from '@platform/device';
import {dismissKeyboard} from '@platform/keyboard';
import {cancelAllLocalNotifications, followSchedule} from '@platform/local_notifications';
import {addEventListener} from '@platform/managed_config';
import {onURLOpened} from '@platform/opened_links';
import {coverScreens} from '@platform/screen_cover';
import {configureAnalytics} from '@/actions/server/analytics';
import {setDeviceAsTablet, setDeviceDimensions, setDeviceOrientation} from '@/actions/server/device';
import {loadConfig, setServerVersion} from '@/actions/server/load_config';
import {withRetry} from '@/actions/server_call';
import {setAppState, setDeepLinkURL, startDataCleanup} from '@/actions/session/app_state';
import {loadMe} from '@/actions/session/load_me';
import {removeUserData} from '@/actions/session/remove_user_data';
import {onCollapsedThreadsChanged, purgeOfflineStore} from '@/actions/session/restart';
import {untilNextResync} from '@/actions/until_answered';
import {AppEventEmitter} from '@/model/events';
import type {PushNotification} from '@/model/notifications';
import type {ClientConfig} from '@/model/server';
import {getDeviceTimezone} from '@/model/users/timezone';
import {dismissAllModals, popToRoot, showOverlay} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import {RuntimeState} from '@/runtime_state';
import {getServerVersion} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import type {Thunk} from '@/store/store';
import {getStore} from '@/store/store_holder';
import {semverFromServerVersion} from '@/utils/version';
import {AppErrorHandler} from './app_error_handler';
import {ManagedConfigService} from './managed_config_service';

/** How long the user may be away before the device has to make sure of them again. */
const GRACE_MILLISECONDS = 5000;

let launchApp = () => {};
let signingOut: Promise<void> | undefined;

function configure(launch: {launchApp: () => void}): void {
    launchApp = launch.launchApp;
    AppEventEmitter.on('NAVIGATION_RESET', onLogout);
    AppEventEmitter.on('RESTART_APP', onRestartApp);
    AppEventEmitter.on('server_version_changed', onServerVersionChanged);
    AppEventEmitter.on('config_changed', onServerConfigChanged);
    AppEventEmitter.on('switch_to_default_channel', onSwitchToDefaultChannel);
    AppEventEmitter.on('NOTIFICATION_IN_APP', handleInAppNotification);
    onCollapsedThreadsChanged(getStore(), onCRTPreferenceChanged);
    appState.onAppStateChange(onAppStateChange);
    onWindowResize(onOrientationChange);
    onURLOpened(onDeepLink);
    addEventListener('managedConfigDidChange', onManagedConfigurationChange);
    onAppStateChange('active');
    onOrientationChange();
    followSchedule();
    AppErrorHandler.initializeErrorHandling();
}

function onAppStateChange(state: appState.AppStateStatus): void {
    // A page that is left for good says so twice.
    if (state === ManagedConfigService.previousAppState) {
        return;
    }
    ManagedConfigService.previousAppState = state;
    getStore().dispatch(setAppState(state === 'active'));
    if (state === 'active') {
        appActive();
    } else {
        appInactive();
    }
}

async function appActive(): Promise<void> {
    setUserTimezone();
    const {inAppPinCode, inBackgroundSince, performingAuthentication} = ManagedConfigService;
    ManagedConfigService.inBackgroundSince = null;
    // The device's own prompt can take the app's place, and is no reason for a second one.
    if (inAppPinCode && !performingAuthentication) {
        const isDue = inBackgroundSince !== null && Date.now() - inBackgroundSince >= GRACE_MILLISECONDS;
        await ManagedConfigService.handleAuthentication(isDue);
    }
}

function appInactive(): void {
    ManagedConfigService.inBackgroundSince = Date.now();
    if (ManagedConfigService.inAppPinCode) {
        coverScreens('locked');
    }
    getStore().dispatch(startDataCleanup());
}

/** Tells of a message, unless it can be seen already. */
function handleInAppNotification(notification: PushNotification): void {
    const state = getStore().getState();
    const {channel_id = '', root_id = ''} = notification.payload ?? {};
    const isInOtherThread = root_id && isCollapsedThreadsEnabled(state) && !isPostSelected(state, root_id);
    const isActive = ManagedConfigService.previousAppState === 'active';
    if (isActive && (channel_id !== getCurrentChannelId(state) || isInOtherThread)) {
        AppEventEmitter.emit('NAVIGATION_SHOW_OVERLAY');
        showOverlay('Notification', {notification});
    }
}

async function setUserTimezone(): Promise<void> {
    const {dispatch, getState} = getStore();
    if (getCurrentUserId(getState()) && isTimezoneEnabled(getState())) {
        const {autoUpdateTimezone} = await import('@/actions/users/timezones');
        dispatch(autoUpdateTimezone(getDeviceTimezone()));
    }
}

function onOrientationChange(): void {
    const {dispatch, getState} = getStore();
    const {dimension, orientation} = getState().device;
    const {height, width} = windowSize();
    const current = height > width ? 'PORTRAIT' : 'LANDSCAPE';
    if (isTablet) {
        dispatch(setDeviceAsTablet());
    }
    if (current !== orientation) {
        dispatch(setDeviceOrientation(current));
    }
    if (height !== dimension.deviceHeight || width !== dimension.deviceWidth) {
        dispatch(setDeviceDimensions(height, width));
    }
}

const onDeepLink = (url: string) => getStore().dispatch(setDeepLinkURL(url));

const onManagedConfigurationChange = () => ManagedConfigService.handleManagedConfig();

function onServerConfigChanged(config: ClientConfig): void {
    getStore().dispatch(configureAnalytics());
    if (config.ExtendSessionLengthWithActivity === 'true') {
        cancelAllLocalNotifications();
    }
}

function onServerVersionChanged(version: string): void {
    const {dispatch, getState} = getStore();
    const isValid = version === semverFromServerVersion(version);
    if (isValid && version !== getServerVersion(getState()) && getCurrentUserId(getState())) {
        dispatch(setServerVersion(version));
    }
}

async function onSwitchToDefaultChannel(teamId = ''): Promise<void> {
    const {selectDefaultChannel} = await import('@/actions/channels/switch_channel');
    getStore().dispatch(selectDefaultChannel(teamId));
}

/** Posts are stored in another way with collapsed threads than without: the app begins anew. */
function onCRTPreferenceChanged(): void {
    dismissKeyboard();
    requestAnimationFrame(async () => {
        if (RuntimeState.getNavigationTopComponentId()) {
            AppEventEmitter.emit('CLOSE_MAIN_SIDEBAR');
            AppEventEmitter.emit('CLOSE_SETTINGS_SIDEBAR');
            await dismissAllModals();
            await popToRoot();
        }
        getStore().dispatch(purgeOfflineStore());
    });
}

/** One action, so that none of it outlives the session. */
const loadAnew = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const user = getCurrentUser(getState());
    await dispatch(loadConfig());
    await dispatch(withRetry(loadMe(user), dispatch(untilNextResync())));
    const {getTeams} = await import('@/actions/teams/load_teams');
    dispatch(getTeams());
};

const onRestartApp = () => getStore().dispatch(loadAnew());

/** One sign-out at a time: requests that run side by side may all find that the session is over. */
function onLogout(): Promise<void> {
    signingOut ??= signOut().finally(() => {
        signingOut = undefined;
    });
    return signingOut;
}

async function signOut(): Promise<void> {
    prepareScreen('SelectServer');
    await getStore().dispatch(removeUserData());
    launchApp();
}

/** Answers what happens to the app as a whole and belongs to no screen. */
export const AppLifecycleHandler = {configure};
