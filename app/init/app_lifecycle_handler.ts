import {type AppStateStatus, onPageStateChange} from '@platform/app_state';
import type {Credentials} from '@platform/credentials';
import {isTablet, onWindowResize, windowSize} from '@platform/device';
import {cancelAllLocalNotifications, showDueNotifications} from '@platform/local_notifications';
import {addEventListener} from '@platform/managed_config';
import {isOnline, onNetworkChange} from '@platform/network';
import {retryUntilNextResync} from '@/actions/live/resync_state';
import {followShownFields} from '@/actions/live/shown_fields';
import {configureAnalytics} from '@/actions/server/analytics';
import {
    setDeviceAsTablet,
    setDeviceDimensions,
    setDeviceOrientation,
    setDeviceTimezone,
    setupPermanentSidebar,
} from '@/actions/server/device';
import {loadConfig, setServerVersion} from '@/actions/server/load_config';
import {withRetry} from '@/actions/server_call';
import {setAppState, setDeepLinkURL, startDataCleanup} from '@/actions/session/app_state';
import {loadMe} from '@/actions/session/load_me';
import {removeUserData} from '@/actions/session/remove_user_data';
import {onCollapsedThreadsChanged, purgeOfflineStore} from '@/actions/session/restart';
import {switchUser} from '@/actions/session/switch_user';
import {getLocalizedMessage} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';
import {AppEventEmitter} from '@/model/events';
import type {PushNotification} from '@/model/notifications';
import type {ClientConfig} from '@/model/server';
import {getDeviceTimezone} from '@/model/users/timezone';
import {dismissAllModalsAndPopToRoot, resetToSelectServer, showOverlay} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import type {ScreenId} from '@/navigation/screens';
import {Navigation} from '@/navigation/service';
import {getServerVersion} from '@/store/selectors/config';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {Thunk} from '@/store/store';
import {getStore} from '@/store/store_holder';
import {setLocalizeFunction} from '@/utils/localize';
import {semverFromServerVersion} from '@/utils/version';
import {AppErrorHandler} from './app_error_handler';
import {ManagedConfigService} from './managed_config_service';

type LaunchApp = (credentials?: Credentials | null) => void;

let launchApp: LaunchApp = () => {};
let endingSession: Promise<void> | undefined;
let stopInAppNotifications: (() => void) | undefined;
let utcOffset = new Date().getTimezoneOffset();

function configure(launch: {launchApp: LaunchApp}): void {
    launchApp = launch.launchApp;
    setLocalizeFunction(localize);
    AppEventEmitter.on('NAVIGATION_RESET', onLogout);
    AppEventEmitter.on('USER_CHANGED', onUserChanged);
    AppEventEmitter.on('RESTART_APP', onRestartApp);
    AppEventEmitter.on('server_version_changed', onServerVersionChanged);
    AppEventEmitter.on('config_changed', onServerConfigChanged);
    AppEventEmitter.on('switch_to_default_channel', onSwitchToDefaultChannel);
    onCollapsedThreadsChanged(getStore(), onCRTPreferenceChanged);
    followShownFields(getStore());
    onPageStateChange(onAppStateChange);
    // After a flight, the time zone can't be saved before the device is online again.
    onNetworkChange(() => isOnline() && setUserTimezone());
    onWindowResize(onOrientationChange);
    addEventListener('managedConfigDidChange', onManagedConfigurationChange);
    onAppStateChange('active');
    onOrientationChange();
    showDueNotifications();
    AppErrorHandler.initializeErrorHandling();
}

/** Translates texts for code without access to the store. */
const localize = (id: string, defaultText: string): string =>
    getLocalizedMessage(getCurrentLocale(getStore().getState()), id as MessageId) ?? defaultText;

function onAppStateChange(state: AppStateStatus): void {
    // When the page is closed, the browser reports it twice.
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

function appActive(): void {
    turnOnInAppNotificationHandling();
    setUserTimezone();
    ManagedConfigService.handleForeground();
}

function appInactive(): void {
    turnOffInAppNotificationHandling();
    ManagedConfigService.handleBackground();
    getStore().dispatch(startDataCleanup());
}

function turnOnInAppNotificationHandling(): void {
    stopInAppNotifications ??= AppEventEmitter.on('NOTIFICATION_IN_APP', handleInAppNotification);
}

function turnOffInAppNotificationHandling(): void {
    stopInAppNotifications?.();
    stopInAppNotifications = undefined;
}

const isThreadVisible = (rootId: string): boolean =>
    isPostSelected(getStore().getState(), rootId) && Navigation.getNavigationTopComponentId() === 'Thread';

/** Shows a banner, unless the message is on the screen already. */
function handleInAppNotification(notification: PushNotification): void {
    const state = getStore().getState();
    const {channel_id = '', root_id = ''} = notification.payload ?? {};
    const isInChannel = root_id === '' || !isCollapsedThreadsEnabled(state);
    if (!isThreadVisible(root_id) && !(isInChannel && channel_id === getVisibleChannelId(state))) {
        AppEventEmitter.emit('NAVIGATION_SHOW_OVERLAY');
        showOverlay('Notification', {notification});
    }
}

/**
 * Shows the times of the device's time zone after a change, and saves the zone if the user has an automatic one. Saves
 * nothing before the user is loaded.
 */
async function setUserTimezone(): Promise<void> {
    const {dispatch, getState} = getStore();
    // A new zone mostly has another offset, which is faster to read.
    const offset = new Date().getTimezoneOffset();
    if (offset !== utcOffset) {
        utcOffset = offset;
        dispatch(setDeviceTimezone(getDeviceTimezone()));
    }
    if (getCurrentUserId(getState()) && isTimezoneEnabled(getState())) {
        const {autoUpdateTimezone} = await import('@/actions/users/timezones');
        dispatch(autoUpdateTimezone(getDeviceTimezone()));
    }
}

function onOrientationChange({height, width} = windowSize()): void {
    const {dispatch, getState} = getStore();
    const {dimension, orientation, isTablet: isKnownTablet} = getState().device;
    const current = height > width ? 'PORTRAIT' : 'LANDSCAPE';
    if (isTablet() && !isKnownTablet) {
        dispatch(setDeviceAsTablet());
        dispatch(setupPermanentSidebar());
    }
    if (current !== orientation) {
        dispatch(setDeviceOrientation(current));
    }
    if (height !== dimension.deviceHeight || width !== dimension.deviceWidth) {
        dispatch(setDeviceDimensions(height, width));
    }
}

function onDeepLink(url: string): void {
    if (url) {
        getStore().dispatch(setDeepLinkURL(url));
    }
}

async function onManagedConfigurationChange(): Promise<void> {
    const {emmServerUrl} = ManagedConfigService;
    await ManagedConfigService.handleManagedConfig();
    if (ManagedConfigService.emmServerUrl !== emmServerUrl) {
        // The open screen still connects to the old server, or signs in there.
        resetToSelectServer(ManagedConfigService.allowOtherServers);
    }
}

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
    // Only the channel was lost. An open threads screen stays.
    getStore().dispatch(selectDefaultChannel(teamId, true));
}

/**
 * The store keeps posts in another way with collapsed threads, so everything is loaded again. What the user is writing
 * stays open.
 */
function onCRTPreferenceChanged(): void {
    requestAnimationFrame(async () => {
        // Closing these would hide the keyboard, and lose what is typed in a form. They need only what is kept.
        const forms: ScreenId[] = ['EditPost', 'CreateChannel', 'EditChannel', 'EditProfile', 'CustomStatus'];
        if (!['Channel', 'Thread', ...forms].includes(Navigation.getNavigationTopComponentId() ?? '')) {
            await dismissAllModalsAndPopToRoot();
        }
        getStore().dispatch(purgeOfflineStore({keepChannel: true}));
    });
}

/** A single action, so that all of it stops when the user signs out. */
const reload = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const user = getCurrentUser(getState());
    await dispatch(loadConfig());
    const policy = dispatch(retryUntilNextResync());
    await dispatch(withRetry(loadMe(user), policy));
    const {refreshThreadsOfAllTeams} = await import('@/actions/threads/load_threads');
    // The screens load only the current team's threads, but the badge also counts the others.
    dispatch(refreshThreadsOfAllTeams(policy));
};

const onRestartApp = () => getStore().dispatch(reload());

/** Several requests may find at the same time that the session has ended. */
async function endOnce(end: () => Promise<void>): Promise<void> {
    endingSession ??= end().finally(() => {
        endingSession = undefined;
    });
    await endingSession;
}

const onLogout = (reason?: string) =>
    endOnce(async () => {
        prepareScreen('SelectServer');
        await getStore().dispatch(removeUserData(reason !== undefined));
        // The server that the management prescribes is applied only while nobody is signed in.
        await ManagedConfigService.handleManagedConfig();
        launchApp();
    });

const onUserChanged = (userId: string) => endOnce(async () => launchApp(await getStore().dispatch(switchUser(userId))));

/**
 * Reacts to events that concern the whole app, such as a logout or a move to the background. `configure` subscribes to
 * them and treats the start as a move to the foreground. It also starts scheduled notifications, the handling of
 * uncaught errors and the translation of texts outside the screens. `onDeepLink` stores the link that opened the app,
 * until a screen can follow it.
 */
export const AppLifecycleHandler = {configure, onDeepLink, setUserTimezone};
