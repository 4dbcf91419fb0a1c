import {useEffect, useEffectEvent, useReducer, useSyncExternalStore} from 'react';
import {isSupportedServer, unsupportedServer} from '@/alerts/unsupported_server';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {isSystemAdmin} from '@/model/users/users';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {topScreen} from '@/navigation/state';
import {useSelector} from '@/store/react';
import {getCurrentUserRoles, shouldShowTermsOfService} from '@/store/selectors/users/users';

const onVersionChange = (listener: () => void) => AppEventEmitter.on('server_version_changed', listener);

/** Shows the terms of service until the user has accepted them, and otherwise a warning if the server is too old. */
export function useServerRequirements(): void {
    const text = useText();
    const isSupported = useSyncExternalStore(onVersionChange, isSupportedServer);
    const isAdmin = isSystemAdmin(useSelector(getCurrentUserRoles));
    const showTermsOfService = useSelector(shouldShowTermsOfService);

    const warn = useEffectEvent(() => {
        if (!showTermsOfService) {
            unsupportedServer(isAdmin, text);
        }
    });
    const openTerms = useEffectEvent(() => {
        showModalOverCurrentContext(
            'TermsOfService',
            {isSystemAdmin: isAdmin},
            {background: 'var(--ground)', topBar: {visible: true, title: {id: 'mobile.tos_link'}}},
        );
        // Without a handler, Back would close the screen while its code is loading.
        return Navigation.handleBack(() => undefined, topScreen(Navigation.getState())?.key, {isFallback: true});
    });
    useEffect(() => {
        if (!isSupported) {
            warn();
        }
    }, [isSupported]);
    // A pressed notification or link closes all modals, also the terms.
    const [closeCount, countClosing] = useReducer((count: number) => count + 1, 0);
    useEffect(
        () =>
            showTermsOfService
                ? AppEventEmitter.on('NAVIGATION_DISMISS_AND_POP_TO_ROOT', () => countClosing())
                : undefined,
        [showTermsOfService],
    );
    // biome-ignore lint/correctness/useExhaustiveDependencies: the terms open again after they were closed
    useEffect(() => (showTermsOfService ? openTerms() : undefined), [showTermsOfService, closeCount]);
}
