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

/**
 * Shown instead of content that could not be loaded, with the error and a button to retry. On an offline device, it
 * shows that there is no network connection instead of the error.
 */
export function FailedLoad({error, onRetry, message}: Props) {
    const text = useText();
    const isDeviceOnline = useSyncExternalStore(onNetworkChange, isOnline);
    if (!isDeviceOnline) {
        return <FailedNetworkAction onRetry={onRetry} />;
    }
    const serverMessage = isNetworkError(error) ? '' : (error as {message?: string} | undefined)?.message;
    return (
        <FailedNetworkAction
            onRetry={onRetry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={message ?? (serverMessage || text('mobile.server_ping_failed'))}
        />
    );
}
