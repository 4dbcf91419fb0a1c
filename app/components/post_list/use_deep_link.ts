import {useEffect} from 'react';
import {useSelector, useStore} from 'react-redux';
import {handleSelectChannelByName} from '@/actions/channels/follow_channel_link';
import {showPermalink} from '@/actions/posts/permalink';
import {setDeepLinkURL} from '@/actions/session/restart';
import {tell} from '@/alerts/alerts';
import {DeepLinkTypes, matchDeepLink, PERMALINK_GENERIC_TEAM_NAME_REDIRECT} from '@/model/deep_links';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {AppStore, Thunk} from '@/store/store';

/** Follows a link that opened the app, or came while it runs. Of several lists, the first takes it. */
const follow =
    (url: string): Thunk =>
    (dispatch, getState) => {
        const state = getState();
        if (getDeepLinkUrl(state) !== url) {
            return;
        }
        const match = matchDeepLink(url, getCurrentUrl(state), getConfig(state).SiteURL);
        if (match?.type === DeepLinkTypes.CHANNEL) {
            dispatch(handleSelectChannelByName(match.channelName, match.teamName));
        } else if (match?.type === DeepLinkTypes.PERMALINK) {
            const isGeneric = match.teamName === PERMALINK_GENERIC_TEAM_NAME_REDIRECT;
            dispatch(showPermalink(isGeneric ? (getCurrentTeam(state)?.name ?? '') : match.teamName, match.postId));
        } else if (!match) {
            tell({title: 'mobile.server_link.error.title', text: 'mobile.server_link.error.text'});
        }
        dispatch(setDeepLinkURL(''));
    };

export const getDeepLinkUrl = (state: GlobalState): string => state.views.root.deepLinkURL;

export function useDeepLink(): void {
    const {dispatch} = useStore() as AppStore;
    const url = useSelector(getDeepLinkUrl);
    useEffect(() => {
        if (url) {
            dispatch(follow(url));
        }
    }, [dispatch, url]);
}
