import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {handleSelectChannel, startNavigation, watchPlace} from '@/actions/channels/switch_channel';
import {makeDirectChannel} from '@/actions/direct_messages/create_direct_message';
import {makeGroupMessageVisibleIfNecessary} from '@/actions/direct_messages/show_direct_message';
import {watchWriting} from '@/actions/drafts/watch_writing';
import {handleSelectChannelByName} from '@/actions/links/follow_channel_link';
import {showPermalink} from '@/actions/links/permalink';
import {type AsyncAction, IF_LOST, withRetry} from '@/actions/server_call';
import {getUserByUsername} from '@/actions/users/profiles';
import {
    type DeepLinkMatch,
    DeepLinkTypes,
    getURLAndMatch,
    PERMALINK_GENERIC_TEAM_NAME_REDIRECT,
    pathOnServer,
} from '@/model/deep_links';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getConfig, getCurrentUrl} from '@/store/selectors/config';
import {getUserByUsername as getStoredUser} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';
import {errorBadChannel, errorBadUser} from './link_alerts';
import {openAfterRequest} from './open_after_request';

/*
 * This folder opens links. Start here: this file opens any link. Links to channels continue in follow_channel_link.ts,
 * and links to messages in `showPermalink`.
 */

type MatchOf<Type extends DeepLinkMatch['type']> = Extract<DeepLinkMatch, {type: Type}>;

type Follow<Match> = (match: Match, url: string) => AsyncAction<boolean>;

/** Opens the target of a link into the server, by the kind of link. Resolves to false when there is no such target. */
const FOLLOW: {[Type in DeepLinkMatch['type']]: Follow<MatchOf<Type>>} = {
    [DeepLinkTypes.CHANNEL]:
        ({channelName, teamName}) =>
        async dispatch => {
            await dispatch(handleSelectChannelByName(channelName, teamName));
            return {data: true};
        },
    [DeepLinkTypes.PERMALINK]:
        ({teamName, postId}) =>
        async dispatch => {
            const isCurrentTeam = teamName === PERMALINK_GENERIC_TEAM_NAME_REDIRECT;
            await dispatch(showPermalink(isCurrentTeam ? '' : teamName, postId));
            return {data: true};
        },
    [DeepLinkTypes.DMCHANNEL]:
        ({userName}) =>
        async (dispatch, getState) => {
            const isLatest = dispatch(startNavigation());
            const stored = getStoredUser(getState(), userName);
            const {data: user, error} = stored
                ? {data: stored}
                : await dispatch(withRetry(getUserByUsername(userName), IF_LOST));
            if (!user) {
                dispatch(errorBadUser(error));
                return {data: false};
            }
            await dispatch(makeDirectChannel(user.id, isLatest()));
            return {data: true};
        },
    [DeepLinkTypes.GROUPCHANNEL]:
        ({id}) =>
        async (dispatch, getState) => {
            const isLatest = dispatch(startNavigation());
            const isKnown = getAllChannels(getState())[id] && getMyChannelMember(getState(), id);
            const {error} = isKnown ? {} : await dispatch(withRetry(getChannelAndMyMember(id), IF_LOST));
            if (error) {
                dispatch(errorBadChannel(error));
                return {data: false};
            }
            dispatch(makeGroupMessageVisibleIfNecessary(id));
            if (isLatest()) {
                await dispatch(handleSelectChannel(id));
            }
            return {data: true};
        },
    [DeepLinkTypes.PLUGIN]:
        ({id}, link) =>
        async (_dispatch, getState, {openScreen}) => {
            // The user's session is valid only at the address that the app uses.
            const ownLink = pathOnServer(link, getConfig(getState()).SiteURL) ?? link;
            openScreen('PluginInternal', {link: ownLink}, {title: id});
            return {data: true};
        },
};

/**
 * Opens a link: in the app if it points into the user's server, and in the browser otherwise. Tells the user if that
 * fails. The result is false if the user or the group channel of the link can't be found.
 */
export const handleGotoLocation =
    (link: string): AsyncAction<boolean> =>
    async (dispatch, getState) => {
        const state = getState();
        const {url = '', match} = getURLAndMatch(link, getCurrentUrl(state), getConfig(state).SiteURL);
        if (!match) {
            dispatch(openAfterRequest(url));
            return {data: true};
        }
        const follow = FOLLOW[match.type] as Follow<DeepLinkMatch>;
        return dispatch(follow(match, url));
    };

/**
 * Links that open on top of the current screens. Other links open a channel, for which all screens above are closed.
 */
export const OPENED_ON_TOP: readonly string[] = [DeepLinkTypes.PERMALINK, DeepLinkTypes.PLUGIN];

/**
 * Call this before a request whose answer may contain a link to open. The returned function opens it, unless the user
 * has opened another channel or the global threads screen, or gone on writing since. A channel that the link opens is
 * shown in place of the screens above it, such as the thread in which the user has sent a command.
 */
export const expectLink =
    (): Thunk<(link: string) => Promise<void>> =>
    (dispatch, getState, {expectMainScreen}) => {
        const isInPlace = dispatch(watchPlace());
        const isWriting = dispatch(watchWriting());
        const showMainScreen = expectMainScreen();
        return async link => {
            if (!isInPlace() || isWriting()) {
                return;
            }
            const {data: isFound} = await dispatch(handleGotoLocation(link));
            const {match} = getURLAndMatch(link, getCurrentUrl(getState()), getConfig(getState()).SiteURL);
            // A thread can also cover the channel of the link if that was open before.
            const isChannel = isFound && match && !OPENED_ON_TOP.includes(match.type);
            if (!isInPlace() || (isChannel && !isWriting())) {
                showMainScreen();
            }
        };
    };
