import {useEffect} from 'react';
import {handleGotoLocation} from '@/actions/links/follow_link';
import {badDeepLink} from '@/actions/links/link_alerts';
import {setDeepLinkURL} from '@/actions/session/app_state';
import {DeepLinkTypes, matchDeepLink} from '@/model/deep_links';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {useSelector, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/**
 * Links that open on top of the current screens. Other links open a channel, for which all screens above are closed.
 */
const OPENED_ON_TOP: readonly string[] = [DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

/** Follows a deep link once, even if several lists are open. */
const followDeepLink =
    (url: string): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        if (getDeepLinkUrl(state) !== url) {
            return;
        }
        const match = matchDeepLink(url, getCurrentUrl(state), getConfig(state).SiteURL);
        if (match) {
            dispatch(handleGotoLocation(url));
            if (!OPENED_ON_TOP.includes(match.type)) {
                dismissAllModalsAndPopToRoot();
            }
        } else {
            dispatch(badDeepLink());
        }
        dispatch(setDeepLinkURL(''));
    };

/** Returns the link that the app still has to follow, or an empty text. */
export const getDeepLinkUrl = (state: GlobalState): string => state.views.root.deepLinkURL;

/**
 * Follows the link that opened the app, or that arrived while the app was running. An alert says if the app does not
 * know it.
 */
export function useDeepLink(): void {
    const {dispatch} = useStore();
    const url = useSelector(getDeepLinkUrl);
    useEffect(() => {
        if (url) {
            dispatch(followDeepLink(url));
        }
    }, [dispatch, url]);
}
