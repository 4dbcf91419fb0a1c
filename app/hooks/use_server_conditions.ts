import {useEffect, useEffectEvent} from 'react';
import {isSupportedServer, unsupportedServer} from '@/alerts/unsupported_server';
import {useText} from '@/i18n/use_text';
import {isSystemAdmin} from '@/model/users/users';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getServerVersion} from '@/store/selectors/config';
import {getCurrentUserRoles, shouldShowTermsOfService} from '@/store/selectors/users/users';
import {useDidUpdate} from './use_did_update';

/**
 * What stands between a user who has signed in and the channels: terms to agree to, and a server that is too old. The
 * terms come first and tell of the server themselves.
 */
export function useServerConditions(disableTermsModal = false): void {
    const text = useText();
    const isSupported = isSupportedServer(useSelector(getServerVersion));
    const isAdmin = isSystemAdmin(useSelector(getCurrentUserRoles));
    const showTermsOfService = useSelector(shouldShowTermsOfService);

    const warn = () => {
        if (!isSupported) {
            unsupportedServer(isAdmin, text);
        }
    };
    const begin = useEffectEvent(() => {
        if (!showTermsOfService || disableTermsModal) {
            warn();
            return;
        }
        showModalOverCurrentContext(
            'TermsOfService',
            {isSupportedServer: isSupported, isSystemAdmin: isAdmin},
            {background: 'var(--ground)', topBar: {visible: true, title: {id: 'mobile.tos_link'}}},
        );
    });
    useEffect(() => begin(), []);
    useDidUpdate(warn, [isSupported]);
    // On a device that has nothing stored, the user is known only after the first answers.
    useDidUpdate(() => {
        if (showTermsOfService) {
            begin();
        }
    }, [showTermsOfService]);
}
