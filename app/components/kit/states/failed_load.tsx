import {useText} from '@/i18n/use_text';
import {isNetworkFailure} from '@/model/server_error';
import {FailedNetworkAction} from './failed_network_action';

interface Props {
    error: unknown;
    onRetry: () => void;
}

/** Stands where something could not be loaded, and says whether that was the network or the server's answer. */
export function FailedLoad({error, onRetry}: Props) {
    const text = useText();
    const {message} = (error ?? {}) as {message?: string};
    return message && !isNetworkFailure(error) ? (
        <FailedNetworkAction
            onRetry={onRetry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={message}
        />
    ) : (
        <FailedNetworkAction onRetry={onRetry} />
    );
}
