import {useEffect, useEffectEvent, useState} from 'react';
import {getTermsOfService, updateMyTermsOfServiceStatus} from '@/actions/session/account';
import {logout} from '@/actions/session/logout';
import {unsupportedServer} from '@/alerts/unsupported_server';
import {FailedNetworkAction} from '@/components/kit/states/failed_network_action';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {Markdown} from '@/components/markdown/markdown';
import {useText} from '@/i18n/use_text';
import type {TermsOfServiceRecord} from '@/model/users/types';
import {Alert, type AlertButton} from '@/navigation/alert';
import {dismissModal, setButtons} from '@/navigation/helpers';
import {useBackHandler, useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import styles from './terms_of_service.module.css';

const ACCEPT = 'accept-terms-of-service';
const REJECT = 'reject-terms-of-service';
const CLOSE = 'close-terms-of-service';

/** The server's terms, which the user accepts or else is signed out. */
export function TermsOfService({
    closeButton = 'close',
    isSupportedServer,
    isSystemAdmin,
}: ScreenProps['TermsOfService']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const siteName = useSelector(getConfig).SiteName || 'Corvantis';
    const [terms, setTerms] = useState<TermsOfServiceRecord>();
    const [loading, setLoading] = useState(true);
    /** Whether the user may answer now. */
    const [isAsking, setIsAsking] = useState(false);
    const hasFailed = !loading && !terms;

    const getTerms = async () => {
        setLoading(true);
        const {data} = await dispatch(getTermsOfService());
        setTerms(data);
        setIsAsking(Boolean(data));
        setLoading(false);
    };
    const closeTermsAndLogout = () => dispatch(logout());
    /** A tap beside the alert must not sign the user out. */
    const ask = (question: string, buttons: AlertButton[]) =>
        Alert.alert(siteName, question, buttons, {cancelable: false});

    const registerUserAction = async (termsId: string, accepted: boolean, onSuccess: () => void) => {
        setIsAsking(false);
        setLoading(true);
        const {error} = await dispatch(updateMyTermsOfServiceStatus(termsId, accepted));
        setLoading(false);
        if (!error) {
            setIsAsking(true);
            onSuccess();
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
        if (!isSupportedServer) {
            unsupportedServer(isSystemAdmin, text);
        }
    };
    const handleRejectTerms = () =>
        ask(text('mobile.terms_of_service.terms_rejected', {siteName}), [
            {text: text('mobile.terms_of_service.alert_ok'), onPress: closeTermsAndLogout},
        ]);

    const press = (buttonId: string) => {
        if (buttonId === CLOSE) {
            closeTermsAndLogout();
        } else if (terms && isAsking) {
            const accepted = buttonId === ACCEPT;
            registerUserAction(terms.id, accepted, accepted ? handleAcceptTerms : handleRejectTerms);
        }
    };
    useTopBarButtons(press);
    useBackHandler(() => press(hasFailed ? CLOSE : REJECT));

    const load = useEffectEvent(getTerms);
    useEffect(() => {
        load();
    }, []);
    useEffect(() => {
        const left = hasFailed ? {id: CLOSE} : {id: REJECT, enabled: isAsking};
        setButtons(componentId, {
            leftButtons: [{icon: closeButton, ...left}],
            rightButtons: [{id: ACCEPT, text: text('terms_of_service.agreeButton'), enabled: isAsking}],
        });
    }, [componentId, closeButton, hasFailed, isAsking, text]);

    return (
        <main className="page">
            {loading && <LoadingSpinner />}
            {hasFailed && <FailedNetworkAction onRetry={getTerms} />}
            {!loading && terms && (
                <div className={styles.terms}>
                    <Markdown value={terms.text} disableHashtags disableAtMentions disableChannelLink />
                </div>
            )}
        </main>
    );
}
