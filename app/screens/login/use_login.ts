import {useState} from 'react';
import {login} from '@/actions/session/login';
import {useShownError} from '@/components/sign_in/use_shown_error';
import {useGoToChannel} from '@/hooks/use_go_to_channel';
import {useUnmountSignal} from '@/hooks/use_unmount_signal';
import {useText} from '@/i18n/use_text';
import {serverErrorId} from '@/model/server_error';
import {goToScreen} from '@/navigation/helpers';
import {useDispatch} from '@/store/react';
import {getServerErrorForLogin, mfaExpectedErrors} from './login_errors';

/**
 * Returns `signIn`, which logs in and opens the next screen: the main one, or the one for the token of multi-factor
 * authentication. `isLoading` and `error` are those of the last attempt. The form holds the typed texts.
 */
export function useLogin() {
    const text = useText();
    const dispatch = useDispatch();
    const goToChannel = useGoToChannel();
    const signal = useUnmountSignal();
    const [error, setError] = useShownError();
    const [isLoading, setLoading] = useState(false);

    const signIn = async (loginId: string, password: string) => {
        setError(undefined);
        setLoading(true);
        const result = await dispatch(login(loginId.toLowerCase(), password, undefined, false, signal));
        if (!result.error) {
            goToChannel();
            return;
        }
        setLoading(false);
        if (!mfaExpectedErrors.includes(serverErrorId(result.error))) {
            setError(getServerErrorForLogin(result.error, text));
        } else if (!signal.aborted) {
            goToScreen('MFA', {id: 'mobile.routes.mfa'}, {goToChannel, loginId, password});
        }
    };
    return {isLoading, error, setError, signIn};
}
