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
 * Shows the terms of service if the user has to accept them, or a warning if the server is too old. The terms screen
 * shows the warning itself.
 */
export function useServerRequirements(disableTermsModal = false): void {
    const text = useText();
    const isSupported = isSupportedServer(useSelector(getServerVersion));
    const isAdmin = isSystemAdmin(useSelector(getCurrentUserRoles));
    const showTermsOfService = useSelector(shouldShowTermsOfService);

    const warn = () => {
        if (!isSupported) {
            unsupportedServer(isAdmin, text);
        }
    };
    const check = useEffectEvent(() => {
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
    useEffect(() => check(), []);
    useDidUpdate(warn, [isSupported]);
    // On a new device, the user is only loaded after the first render.
    useDidUpdate(() => {
        if (showTermsOfService) {
            check();
        }
    }, [showTermsOfService]);
}
