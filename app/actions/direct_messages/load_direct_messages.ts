import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {savePreferences} from '@/actions/users/preferences';
import {getMissingProfilesByIds, getProfilesInGroupChannels} from '@/actions/users/profiles';
import {getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {isDirectChannelVisible, isGroupChannelVisible, type SidebarView} from '@/model/sidebar/conversations';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getConversationsWithoutMembers} from '@/store/selectors/sidebar/category_channels';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {getUser, getUserIdsInChannels} from '@/store/selectors/users/users';
import type {ChannelProfiles} from '@/store/slices/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId, removeItem} from '@/utils/records';
import {buildShowPreferences} from './show_direct_message';

/* Loads what the sidebar shows of direct and group channels. */

const {CATEGORY_DIRECT_CHANNEL_SHOW, CATEGORY_GROUP_CHANNEL_SHOW} = Preferences;

/** Fetches the profiles of the other members of a direct or group channel, without storing them. */
export const loadChannelProfiles =
    (channelId: string): AsyncAction<ChannelProfiles> =>
    (dispatch, getState) =>
        dispatch(
            callServer(
                async client => {
                    const users = await client.getProfilesInChannel(channelId);
                    return {channelId, users: users.filter(({id}) => id !== getCurrentUserId(getState()))};
                },
                {report: false},
            ),
        );

/**
 * Fetches the other users of direct channels, without storing them. Sends one request, because some users have hundreds
 * of direct channels, and the channel that the user opens must not wait for so many.
 */
const loadTeammates =
    (channels: ChannelRecord[]): AsyncAction<ChannelProfiles[]> =>
    (dispatch, getState) =>
        dispatch(
            callServer(
                async client => {
                    const userId = getCurrentUserId(getState());
                    const idOf = ({name}: ChannelRecord) => getUserIdFromChannelName(userId, name);
                    const users = await client.getProfilesByIds(channels.map(idOf));
                    return channels.map(channel => ({
                        channelId: channel.id,
                        users: users.filter(({id}) => id === idOf(channel)),
                    }));
                },
                {report: false},
            ),
        );

/** Runs requests for profiles, and returns the action that stores their results. Null if there are no results. */
export const collectChannelProfiles =
    (
        requests: Array<AsyncAction<ChannelProfiles | ChannelProfiles[]>>,
    ): Thunk<Promise<ActionOf<'RECEIVED_BATCHED_PROFILES_IN_CHANNEL'> | null>> =>
    async dispatch => {
        const results = await Promise.all(requests.map(request => dispatch(withRetry(request))));
        const data = results.flatMap(result => result.data ?? []).map(profiles => ({data: profiles}));
        return data.length ? {type: 'RECEIVED_BATCHED_PROFILES_IN_CHANNEL', data} : null;
    };

interface SidebarNeeds {
    /** Preferences to save, so that the sidebar shows the conversation again. */
    preferences: PreferenceRecord[];
    lacksProfiles: boolean;
}

type PrepareSidebar = (
    state: GlobalState,
    channel: ChannelRecord,
    member: ChannelMemberRecord | undefined,
    knownUserIds: string[],
) => SidebarNeeds;

const getSidebarView = (state: GlobalState): SidebarView => ({
    config: getConfig(state),
    preferences: getMyPreferences(state),
    currentChannelId: getCurrentChannelId(state),
    serverVersion: getServerVersion(state),
});

/**
 * Returns the preferences that show a hidden direct channel with unread mentions in the sidebar again, and whether the
 * profile of a channel that is shown is missing.
 */
export const prepareDirectChannelSidebar: PrepareSidebar = (state, channel, member, knownUserIds) => {
    const userId = getCurrentUserId(state);
    const name = getUserIdFromChannelName(userId, channel.name);
    const isVisible = isDirectChannelVisible(getUser(state, name) ?? name, {channel}, getSidebarView(state));
    const hasMentions = member !== undefined && member.mention_count > 0;
    const show = {category: CATEGORY_DIRECT_CHANNEL_SHOW, name, value: 'true', openedChannelId: channel.id} as const;
    return {
        preferences: hasMentions && !isVisible ? buildShowPreferences(userId, show) : [],
        lacksProfiles: (hasMentions || isVisible) && name !== userId && !knownUserIds.includes(name),
    };
};

/** Like `prepareDirectChannelSidebar`, for a group channel. It is shown again for any unread post. */
export const prepareGroupChannelSidebar: PrepareSidebar = (state, channel, member, knownUserIds) => {
    const {id: name} = channel;
    const isVisible = isGroupChannelVisible({channel}, getSidebarView(state));
    const isUnread = member !== undefined && (member.mention_count > 0 || member.msg_count < channel.total_msg_count);
    const show = {category: CATEGORY_GROUP_CHANNEL_SHOW, name, value: 'true', openedChannelId: name} as const;
    return {
        preferences: isUnread && !isVisible ? buildShowPreferences(getCurrentUserId(state), show) : [],
        lacksProfiles: (isUnread || isVisible) && !knownUserIds.length,
    };
};

interface ChannelsWithMembers {
    channels: ChannelRecord[];
    channelMembers: ChannelMemberRecord[];
}

/**
 * Shows hidden conversations with unread messages in the sidebar again by saving preferences, and loads missing
 * profiles and the statuses of all members. Returns the actions that store them.
 */
export const loadSidebarDirectMessagesProfiles =
    ({channels, channelMembers}: ChannelsWithMembers): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        const state = getState();
        const userId = getCurrentUserId(state);
        const memberships = new Map(channelMembers.map(member => [member.channel_id, member]));
        const conversations = channels.filter(isConversation).map(channel => {
            const knownUserIds = removeItem([...(getUserIdsInChannels(state)[channel.id] ?? [])], userId);
            const prepare = isDirectChannel(channel) ? prepareDirectChannelSidebar : prepareGroupChannelSidebar;
            return {...prepare(state, channel, memberships.get(channel.id), knownUserIds), knownUserIds, channel};
        });

        const preferences = conversations.flatMap(conversation => conversation.preferences);
        if (preferences.length) {
            dispatch(savePreferences(userId, preferences));
        }
        const lacking = conversations.filter(({lacksProfiles}) => lacksProfiles).map(({channel}) => channel);
        // Categories also show conversations that nobody has used for a week.
        const unused = shouldShowLegacySidebar(state)
            ? []
            : getConversationsWithoutMembers(state, channels).filter(channel => !lacking.includes(channel));
        const unusedGroups = unused.filter(channel => !isDirectChannel(channel));
        if (unusedGroups.length) {
            dispatch(withRetry(getProfilesInGroupChannels(unusedGroups.map(byId))));
        }
        const direct = [...lacking, ...unused].filter(isDirectChannel);
        const groups = lacking.filter(channel => !isDirectChannel(channel));
        const requests = groups.map(
            ({id}): AsyncAction<ChannelProfiles | ChannelProfiles[]> => loadChannelProfiles(id),
        );
        if (direct.length) {
            requests.push(loadTeammates(direct));
        }
        const profiles = await dispatch(collectChannelProfiles(requests));
        const loadedUserIds = profiles?.data?.flatMap(({data}) => data.users.map(byId)) ?? [];
        const userIds = [...new Set([...conversations.flatMap(({knownUserIds}) => knownUserIds), ...loadedUserIds])];
        const {data: statuses = []} = userIds.length
            ? await dispatch(callServer(client => client.getStatusesByIds(userIds), {report: false}))
            : {};
        return [
            ...(profiles ? [profiles] : []),
            ...(statuses.length ? [{type: 'RECEIVED_STATUSES', data: statuses} as const] : []),
        ];
    };

/** Runs `loadSidebarDirectMessagesProfiles`, and stores the results. Team channels are ignored. */
export const loadSidebar =
    (loaded: ChannelsWithMembers): AsyncAction =>
    async dispatch => {
        const actions = await dispatch(loadSidebarDirectMessagesProfiles(loaded));
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_LOAD_SIDEBAR'));
        }
        return {data: true};
    };

/** Loads the missing profiles of the users whose direct channels these preferences show in the sidebar. */
export const getAddedDmUsersIfNecessary = (preferences: PreferenceRecord[]) =>
    getMissingProfilesByIds(
        preferences
            .filter(({category, value}) => category === CATEGORY_DIRECT_CHANNEL_SHOW && value === 'true')
            .map(({name}) => name),
    );
