import {useEffect, useEffectEvent, useSyncExternalStore} from 'react';
import {isSupportedServer, unsupportedServer} from '@/alerts/unsupported_server';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {isSystemAdmin} from '@/model/users/users';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getCurrentUserRoles, shouldShowTermsOfService} from '@/store/selectors/users/users';

const onVersionChange = (listener: () => void) => AppEventEmitter.on('server_version_changed', listener);

/**
 * Shows the terms of service if the user has to accept them, and otherwise a warning if the server is too old.
 * `disableTermsModal` leaves out the terms.
 */
export function useServerRequirements(disableTermsModal = false): void {
    const text = useText();
    const isSupported = useSyncExternalStore(onVersionChange, isSupportedServer);
    const isAdmin = isSystemAdmin(useSelector(getCurrentUserRoles));
    const showTermsOfService = useSelector(shouldShowTermsOfService) && !disableTermsModal;

    const warn = useEffectEvent(() => {
        if (!showTermsOfService) {
            unsupportedServer(isAdmin, text);
        }
    });
    const openTerms = useEffectEvent(() =>
        showModalOverCurrentContext(
            'TermsOfService',
            {isSystemAdmin: isAdmin},
            {background: 'var(--ground)', topBar: {visible: true, title: {id: 'mobile.tos_link'}}},
        ),
    );
    useEffect(() => {
        if (!isSupported) {
            warn();
        }
    }, [isSupported]);
    useEffect(() => {
        if (showTermsOfService) {
            openTerms();
        }
    }, [showTermsOfService]);
}
