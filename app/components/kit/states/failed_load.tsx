import {isOnline, onNetworkChange} from '@platform/network';
import {useSyncExternalStore} from 'react';
import {useText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';
import {FailedNetworkAction} from './failed_network_action';

interface Props {
    error: unknown;
    onRetry: () => void;
    /** By default, the server's error message, or that the server can't be reached. */
    message?: string;
}

/** Returns why content could not be loaded: the server's message, or that the device or the server is not connected. */
export function useLoadError(error: unknown) {
    const text = useText();
    const isDeviceOnline = useSyncExternalStore(onNetworkChange, isOnline);
    const serverMessage = isNetworkError(error) ? '' : (error as {message?: string} | undefined)?.message;
    return {
        isDeviceOnline,
        message: isDeviceOnline
            ? serverMessage || text('mobile.server_ping_failed')
            : text('mobile.failed_network_action.shortDescription'),
    };
}

/**
 * Shown instead of content that could not be loaded, with the error and a button to retry. On an offline device, it
 * shows that there is no network connection instead of the error.
 */
export function FailedLoad({error, onRetry, message: given}: Props) {
    const text = useText();
    const {isDeviceOnline, message} = useLoadError(error);
    return isDeviceOnline ? (
        <FailedNetworkAction
            onRetry={onRetry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={given ?? message}
        />
    ) : (
        <FailedNetworkAction onRetry={onRetry} />
    );
}
