/*
 * Turns a link into navigation. The exported action compares the link with the server's addresses
 * and, on a match, picks the handler for that kind of link from a table; without a match, the link
 * is handed to tryOpenURL. The handlers for direct and group messages load what the store lacks,
 * and resolve to false after an alert if that fails. In the other cases the result is true, which
 * means that the link was taken on, not that its target is open already.
 */
import {handleSelectChannelByName} from '@/actions/channels/channel_links';
import {getChannelAndMyMember} from '@/actions/channels/channel_lookups';
import {handleSelectChannel} from '@/actions/channels/channel_switching';
import {makeDirectChannel} from '@/actions/channels/direct_channels';
import type {AsyncAction} from '@/actions/frame';
import {showPermalink} from '@/actions/posts/permalink';
import {setOut} from '@/actions/session/set_out';
import {makeGroupMessageVisibleIfNecessary} from '@/actions/users/preferences';
import {getUserByUsername} from '@/actions/users/users';
import {badDeepLink, errorBadChannel, errorBadUser} from '@/alerts/alerts';
import type {FormatText} from '@/i18n/use_text';
import {
    type DeepLinkMatch,
    DeepLinkTypes,
    getURLAndMatch,
    PERMALINK_GENERIC_TEAM_NAME_REDIRECT,
} from '@/model/deep_links';
import {tryOpenURL} from '@/model/links';
import {showModal} from '@/navigation/helpers';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';

type MatchOf<Type extends DeepLinkMatch['type']> = Extract<DeepLinkMatch, {type: Type}>;
/**
 * Each handler gets the url, but just the one for plugins reads it, to pass it to the plugin's
 * screen.
 */
type Follow<Match> = (match: Match, url: string, formatText: FormatText) => AsyncAction<boolean>;

/** Where each kind of link within the server leads. False when it leads nowhere. */
const FOLLOW: {[Type in DeepLinkMatch['type']]: Follow<MatchOf<Type>>} = {
    [DeepLinkTypes.CHANNEL]:
        ({channelName, teamName}, _url, formatText) =>
        async dispatch => {
            // Not awaited, so the result is true before the channel is open. A failure can't
            // change that result, which is why errorBadChannel is passed along.
            dispatch(handleSelectChannelByName(channelName, teamName, errorBadChannel, formatText));
            return {data: true};
        },
    [DeepLinkTypes.PERMALINK]:
        ({teamName, postId}, _url, formatText) =>
        async dispatch => {
            const isCurrentTeam = teamName === PERMALINK_GENERIC_TEAM_NAME_REDIRECT;
            await dispatch(showPermalink(formatText, isCurrentTeam ? '' : teamName, postId));
            return {data: true};
        },
    [DeepLinkTypes.DMCHANNEL]:
        ({userName}, _url, formatText) =>
        async dispatch => {
            // Dispatched before the request, because the returned function is asked after it
            // whether the channel should still be opened.
            const isAwaited = dispatch(setOut());
            const {data: user} = await dispatch(getUserByUsername(userName));
            if (!user) {
                errorBadUser(formatText);
                return {data: false};
            }
            dispatch(makeDirectChannel(user.id, isAwaited()));
            return {data: true};
        },
    [DeepLinkTypes.GROUPCHANNEL]:
        ({id}, _url, formatText) =>
        async (dispatch, getState) => {
            const isAwaited = dispatch(setOut());
            // Both records are needed: a stored channel without the user's membership still leads
            // to the request below, while a known one skips it.
            const isKnown = getAllChannels(getState())[id] && getMyChannelMember(getState(), id);
            if (!isKnown && (await dispatch(getChannelAndMyMember(id))).error) {
                errorBadChannel(formatText);
                return {data: false};
            }
            // Happens even if the channel is not opened any more; only the switch below depends on
            // isAwaited.
            dispatch(makeGroupMessageVisibleIfNecessary(id));
            if (isAwaited()) {
                dispatch(handleSelectChannel(id));
            }
            return {data: true};
        },
    [DeepLinkTypes.PLUGIN]:
        ({id}, link) =>
        async () => {
            showModal('PluginInternal', id, {link});
            return {data: true};
        },
};

/** Follows a link: within the app when it leads into the user's server, and else in the browser. */
export const handleGotoLocation =
    (link: string, formatText: FormatText): AsyncAction<boolean> =>
    async (dispatch, getState) => {
        const state = getState();
        const {url = '', match} = getURLAndMatch(link, getCurrentUrl(state), getConfig(state).SiteURL);
        if (!match) {
            // A failure to open reaches the user through the callback alone; the result stays
            // true.
            tryOpenURL(url, () => badDeepLink(formatText));
            return {data: true};
        }
        // The compiler can't see that the handler and the match are of the same kind. The cast
        // holds because the table is indexed by the type of this very match.
        const follow = FOLLOW[match.type] as Follow<DeepLinkMatch>;
        return dispatch(follow(match, url, formatText));
    };
