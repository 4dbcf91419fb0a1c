import {isOnline, onNetworkChange} from '@platform/network';
import {useSyncExternalStore} from 'react';
import {useText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';
import {FailedNetworkAction} from './failed_network_action';

interface Props {
    error: unknown;
    onRetry: () => void;
    /** What is missing. By default, the server's own message or that it can't be reached. */
    message?: string;
}

/** Shown in place of content that could not be loaded. Only a device without a network is told to look for one. */
export function FailedLoad({error, onRetry, message}: Props) {
    const text = useText();
    const isDeviceOnline = useSyncExternalStore(onNetworkChange, isOnline);
    if (!isDeviceOnline) {
        return <FailedNetworkAction onRetry={onRetry} />;
    }
    const answer = isNetworkError(error) ? '' : (error as {message?: string} | undefined)?.message;
    return (
        <FailedNetworkAction
            onRetry={onRetry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={message ?? (answer || text('mobile.server_ping_failed'))}
        />
    );
}
