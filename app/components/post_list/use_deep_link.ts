import {useEffect} from 'react';
import {handleGotoLocation} from '@/actions/integrations/follow_link';
import {setDeepLinkURL} from '@/actions/session/app_state';
import {tell} from '@/alerts/alerts';
import {DeepLinkTypes, matchDeepLink} from '@/model/deep_links';
import {dismissAllModalsAndPopToRoot} from '@/navigation/helpers';
import {useSelector, useStore} from '@/store/react';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/** What does not open above the other screens leads to a channel, which they would hide. */
const OPENED_ABOVE: readonly string[] = [DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

/** Follows a link that opened the app, or came while it runs. Of several lists, the first takes it. */
const follow =
    (url: string): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        if (getDeepLinkUrl(state) !== url) {
            return;
        }
        const match = matchDeepLink(url, getCurrentUrl(state), getConfig(state).SiteURL);
        if (match) {
            dispatch(handleGotoLocation(url));
            if (!OPENED_ABOVE.includes(match.type)) {
                dismissAllModalsAndPopToRoot();
            }
        } else {
            tell({title: 'mobile.server_link.error.title', text: 'mobile.server_link.error.text'});
        }
        dispatch(setDeepLinkURL(''));
    };

export const getDeepLinkUrl = (state: GlobalState): string => state.views.root.deepLinkURL;

export function useDeepLink(): void {
    const {dispatch} = useStore();
    const url = useSelector(getDeepLinkUrl);
    useEffect(() => {
        if (url) {
            dispatch(follow(url));
        }
    }, [dispatch, url]);
}
