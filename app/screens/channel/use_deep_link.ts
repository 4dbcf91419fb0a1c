import {useEffect} from 'react';
import {endDeepLink} from '@/actions/links/end_deep_link';
import {handleGotoLocation, OPENED_ON_TOP} from '@/actions/links/follow_link';
import {badDeepLink} from '@/actions/links/link_alerts';
import {matchDeepLink} from '@/model/deep_links';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {perServices} from '@/services';
import {useSelector, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {shouldShowTermsOfService} from '@/store/selectors/users/users';
import {getDeepLinkUrl} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';

/** Resolves when no screen of such a link is open. On a slow line, the user may close it before its code is loaded. */
const untilClosed = (): Promise<void> =>
    new Promise(resolve => {
        const check = () => {
            const open = Navigation.navigationComponentIdStack;
            if (!open.includes('Permalink') && !open.includes('PluginInternal')) {
                stop();
                // The code that has closed the screen may open a channel next.
                setTimeout(resolve);
            }
        };
        const stop = Navigation.subscribe(check);
        check();
    });

/** The link that is being followed. */
const followedOf = perServices('followed link', () => ({url: ''}));

/**
 * Follows a deep link once. Until it has ended, the app opens no other channel, which would mark that as read. A link to
 * a message or a plugin's page ends when that is closed.
 */
const followDeepLink =
    (url: string): Thunk<Promise<void>> =>
    async (dispatch, getState, services) => {
        const followed = followedOf(services);
        const state = getState();
        if (followed.url === url || getDeepLinkUrl(state) !== url) {
            return;
        }
        followed.url = url;
        const match = matchDeepLink(url, getCurrentUrl(state), getConfig(state).SiteURL);
        if (match) {
            if (!OPENED_ON_TOP.includes(match.type)) {
                dismissAllModalsAndPopToRoot();
            }
            await dispatch(handleGotoLocation(url));
        } else {
            dispatch(badDeepLink());
        }
        await untilClosed();
        followed.url = '';
        await dispatch(endDeepLink());
    };

/**
 * Follows the link that opened the app, or that arrived while the app was running, as soon as `isReady` is true and the
 * user has accepted the terms of service: a linked message would cover them. An alert says if the app does not know it.
 */
export function useDeepLink(isReady: boolean): void {
    const {dispatch} = useStore();
    const url = useSelector(getDeepLinkUrl);
    const mustAcceptTerms = useSelector(shouldShowTermsOfService);
    useEffect(() => {
        if (url && isReady && !mustAcceptTerms) {
            dispatch(followDeepLink(url));
        }
    }, [dispatch, url, isReady, mustAcceptTerms]);
}
