import {useEffect, useState} from 'react';
import type {Load} from '@/actions/loads';
import {getTermsOfService, updateMyTermsOfServiceStatus} from '@/actions/session/account';
import {logout} from '@/actions/session/logout';
import {isSupportedServer, unsupportedServer} from '@/alerts/unsupported_server';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {Markdown} from '@/components/markdown/markdown';
import {useLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {isUnauthorized} from '@/model/server_error';
import type {TermsOfServiceRecord} from '@/model/users/types';
import {Alert, type AlertButton} from '@/navigation/alert';
import {dismissModal, setButtons} from '@/navigation/helpers';
import {useBackHandler, useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {shouldShowTermsOfService} from '@/store/selectors/users/users';
import styles from './terms_of_service.module.css';

const ACCEPT_BUTTON = 'accept-terms-of-service';
const REJECT_BUTTON = 'reject-terms-of-service';
const CLOSE_BUTTON = 'close-terms-of-service';

/** New terms can be published while the screen is open. */
const termsOfService = (id = ''): Load<TermsOfServiceRecord> => ({
    key: `terms of service ${id}`,
    run: getTermsOfService(),
});

/**
 * Asks the user to accept the terms of service, and saves the answer. Closes if the server stops asking. Rejecting them
 * signs the user out, and so does closing the screen when they can't be loaded. Accepting them can bring up an alert that
 * the server is too old, with another text if `isSystemAdmin` is true.
 */
export function TermsOfService({closeButton = 'close', isSystemAdmin}: ScreenProps['TermsOfService']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const config = useSelector(getConfig);
    const siteName = config.SiteName || 'Corvantis';
    /** False once the terms were withdrawn, or accepted on another device. */
    const isNeeded = useSelector(shouldShowTermsOfService);
    const {status, data: terms, error: loadError, retry} = useLoad(termsOfService(config.CustomTermsOfServiceId));
    const [isSending, setSending] = useState(false);
    /** Disables the buttons until the answer is saved. */
    const [isAnswered, setAnswered] = useState(false);
    const isAsking = terms !== undefined && !isAnswered;
    const hasFailed = status === 'failed';
    /** With an empty reason, the drafts are kept: the user may have pressed Back without reading. */
    const closeTermsAndLogout = () => dispatch(logout(false, ''));
    /** Not cancelable, as a tap beside the alert must not sign the user out. */
    const ask = (question: string, buttons: AlertButton[]) =>
        Alert.alert(siteName, question, buttons, {cancelable: false});

    const registerUserAction = async (termsId: string, accepted: boolean, onSuccess: () => void) => {
        setAnswered(true);
        setSending(true);
        const {error} = await dispatch(updateMyTermsOfServiceStatus(termsId, accepted));
        setSending(false);
        if (!error) {
            setAnswered(false);
            onSuccess();
            return;
        }
        if (isUnauthorized(error)) {
            // If the session has expired, the user is signed out with another message. Otherwise, they can press again.
            setAnswered(false);
            return;
        }
        ask(text('terms_of_service.api_error'), [
            {text: text('mobile.terms_of_service.alert_cancel'), style: 'cancel', onPress: closeTermsAndLogout},
            {
                text: text('mobile.terms_of_service.alert_retry'),
                onPress: () => registerUserAction(termsId, accepted, onSuccess),
            },
        ]);
    };

    const handleAcceptTerms = () => {
        dismissModal({componentId});
        if (!isSupportedServer()) {
            unsupportedServer(isSystemAdmin, text);
        }
    };
    const handleRejectTerms = () =>
        ask(text('mobile.terms_of_service.terms_rejected', {siteName}), [
            {text: text('mobile.terms_of_service.alert_ok'), onPress: closeTermsAndLogout},
        ]);

    const press = (buttonId: string) => {
        if (buttonId === CLOSE_BUTTON) {
            closeTermsAndLogout();
        } else if (terms && isAsking) {
            const accepted = buttonId === ACCEPT_BUTTON;
            registerUserAction(terms.id, accepted, accepted ? handleAcceptTerms : handleRejectTerms);
        }
    };
    useTopBarButtons(press);
    useBackHandler(() => press(hasFailed ? CLOSE_BUTTON : REJECT_BUTTON));

    useEffect(() => {
        const left = hasFailed ? {id: CLOSE_BUTTON} : {id: REJECT_BUTTON, enabled: isAsking};
        setButtons(componentId, {
            leftButtons: [{icon: closeButton, ...left}],
            rightButtons: [{id: ACCEPT_BUTTON, text: text('terms_of_service.agreeButton'), enabled: isAsking}],
        });
    }, [componentId, closeButton, hasFailed, isAsking, text]);

    useEffect(() => {
        if (!isNeeded) {
            dismissModal({componentId});
        }
    }, [componentId, isNeeded]);

    return (
        <main className="page">
            {(isSending || status === 'loading') && <LoadingSpinner />}
            {hasFailed && <FailedLoad error={loadError} onRetry={retry} />}
            {!isSending && terms && (
                <div className={styles.terms}>
                    <Markdown value={terms.text} disableHashtags disableAtMentions disableChannelLink />
                </div>
            )}
        </main>
    );
}
