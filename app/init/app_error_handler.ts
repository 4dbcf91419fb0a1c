import {close as closeWebSocket} from '@/actions/live/close_connection';
import {logError} from '@/actions/server/errors';
import {purgeOfflineStore} from '@/actions/session/restart';
import {Client4} from '@/client/client4';
import {sourceCatalog as english} from '@/i18n/messages';
import {Alert} from '@/navigation/alert';
import {dismissAllModals, resetToChannel, resetToSelectServer} from '@/navigation/helpers';
import {isMissingModule} from '@/navigation/lazy_module';
import {captureScriptException, initializeSentry} from '@/store/crash_reporting';
import {getJoinedChannelId} from '@/store/selectors/calls';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStore} from '@/store/store_holder';
import {ManagedConfigService} from './managed_config_service';

let isOfferingRelaunch = false;

/** Starts the error reports and, in production, handles all errors that nothing else has caught. */
function initializeErrorHandling(): void {
    initializeSentry();
    if (import.meta.env.PROD) {
        addEventListener('error', ({error}) => error && errorHandler(error, false));
        addEventListener('unhandledrejection', ({reason}) => errorHandler(reason, false));
    }
}

/**
 * Reports an error and, if it is fatal, offers a restart. An error is fatal if a screen can't be rendered after it. A
 * screen whose file can't be loaded stays empty during a call, because a restart would end the call.
 */
function errorHandler(error: unknown, isFatal: boolean): void {
    const store = getStore();
    captureScriptException(error, isFatal, store);
    if (Client4.getUrl()) {
        store.dispatch(logError(error));
    }
    if (isFatal && error instanceof Error && !isOfferingRelaunch) {
        const isMissing = isMissingModule(error);
        // In development, the page itself shows why a module could not be built.
        if (isMissing && (import.meta.env.DEV || getJoinedChannelId(store.getState()))) {
            return;
        }
        isOfferingRelaunch = true;
        store.dispatch(closeWebSocket());
        const {message, stack} = error;
        const onPress = isMissing ? () => location.reload() : relaunch;
        Alert.alert(
            english['mobile.error_handler.title'],
            [english['mobile.error_handler.description'], message, stack].join('\n\n'),
            [{text: english['mobile.error_handler.button'], onPress}],
            {
                cancelable: false,
                onSignedOut: () => {
                    isOfferingRelaunch = false;
                },
            },
        );
    }
}

/** Starts again without reloading the page, but with newly loaded data. */
async function relaunch(): Promise<void> {
    isOfferingRelaunch = false;
    const {dispatch, getState} = getStore();
    await dismissAllModals();
    dispatch(purgeOfflineStore());
    if (getCurrentUserId(getState())) {
        resetToChannel();
    } else {
        resetToSelectServer(ManagedConfigService.allowOtherServers);
    }
}

/**
 * Handles errors that nothing else has caught. `errorHandler` reports an error and, if it is fatal, shows an alert with
 * a button that restarts the app. `initializeErrorHandling` starts the crash reports and, in production, handles the
 * browser's error events.
 */
export const AppErrorHandler = {initializeErrorHandling, errorHandler};
