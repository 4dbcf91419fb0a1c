/*
 * Works out which direct and group conversations belong in the sidebar but are hidden there, or
 * are shown without the people in them, and fills both gaps. A function for each kind of channel
 * derives the needs from one snapshot of the state. loadSidebar then saves the preferences,
 * fetches the missing profiles, and asks for statuses last, because it needs the ids from the
 * loaded profiles. What was fetched reaches the store in one batch.
 */
import {type AsyncAction, callServer} from '@/actions/server_call';
import {savePreferences} from '@/actions/users/preferences';
import {getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {isDirectChannelVisible, isGroupChannelVisible, type SidebarView} from '@/model/sidebar/conversations';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId, getMyChannelMemberships} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getUser, getUserIdsInChannels} from '@/store/selectors/users/users';
import type {ChannelProfiles} from '@/store/slices/users';
import type {GlobalState} from '@/store/state';
import {byId, removeItem} from '@/utils/records';
import {buildShowPreferences} from './show_conversation';

/** What the sidebar lacks of a conversation. */
interface Needs {
    /** What shows it. */
    preferences: PreferenceRecord[];
    /**
     * True also for a conversation that is still hidden but has news, since the preferences above
     * are about to show it.
     */
    lacksProfiles: boolean;
}

/**
 * The last argument holds the ids of the channel's stored users without the current user, as
 * loadSidebar prepares them.
 */
type FindNeeds = (
    state: GlobalState,
    channel: ChannelRecord,
    member: ChannelMemberRecord | undefined,
    knownIds: string[],
) => Needs;

const viewOf = (state: GlobalState): SidebarView => ({
    config: getConfig(state),
    preferences: getMyPreferences(state),
    currentChannelId: getCurrentChannelId(state),
    serverVersion: getServerVersion(state),
});

/**
 * Only mentions count as news here, unlike in a group channel. A hidden channel with news gets two
 * preferences: one that shows it under the teammate's id, and one with the present time as its
 * opening time under the channel's id.
 */
export const needsOfDirectChannel: FindNeeds = (state, channel, member, knownIds) => {
    const userId = getCurrentUserId(state);
    const teammateId = getUserIdFromChannelName(userId, channel.name);
    // Falls back to the bare id while the teammate's profile is not in the store.
    const isVisible = isDirectChannelVisible(getUser(state, teammateId) ?? teammateId, {channel}, viewOf(state));
    const hasNews = member !== undefined && member.mention_count > 0;
    const category = Preferences.CATEGORY_DIRECT_CHANNEL_SHOW;
    return {
        preferences: hasNews && !isVisible ? buildShowPreferences(category, userId, teammateId, true, channel.id) : [],
        lacksProfiles: (hasNews || isVisible) && teammateId !== userId && !knownIds.includes(teammateId),
    };
};

/**
 * Unread messages count as news even without a mention: with 8 messages read of 10, the channel is
 * brought back. Profiles are lacking only if nobody else in the channel is known, so one known
 * member is enough to skip the request.
 */
export const needsOfGroupChannel: FindNeeds = (state, channel, member, knownIds) => {
    const isVisible = isGroupChannelVisible({channel}, viewOf(state));
    const hasNews = member !== undefined && (member.mention_count > 0 || member.msg_count < channel.total_msg_count);
    const category = Preferences.CATEGORY_GROUP_CHANNEL_SHOW;
    const userId = getCurrentUserId(state);
    return {
        preferences: hasNews && !isVisible ? buildShowPreferences(category, userId, channel.id, true, channel.id) : [],
        lacksProfiles: (hasNews || isVisible) && !knownIds.length,
    };
};

/** Who else is in a channel. */
const loadChannelProfiles =
    (channelId: string): AsyncAction<ChannelProfiles> =>
    (dispatch, getState) =>
        dispatch(
            callServer(
                async client => {
                    const users = await client.getProfilesInChannel(channelId);
                    // The current user is left out, in line with the known ids that loadSidebar
                    // collects.
                    return {channelId, users: users.filter(({id}) => id !== getCurrentUserId(getState()))};
                },
                {report: false},
            ),
        );

/** Brings conversations with news into the sidebar, and loads what it shows of the people in them. */
export const loadSidebar =
    ({channels, channelMembers}: {channels: ChannelRecord[]; channelMembers: ChannelMemberRecord[]}): AsyncAction =>
    async (dispatch, getState) => {
        // The needs are all judged by this one state, from before the preferences are saved.
        const state = getState();
        const userId = getCurrentUserId(state);
        const memberships = new Map(channelMembers.map(member => [member.channel_id, member]));
        const conversations = channels.filter(isConversation).map(channel => {
            // Spread into a new array, so that the collection in the store is not the one handed
            // to removeItem. A channel without an entry gives an empty list.
            const knownIds = removeItem([...(getUserIdsInChannels(state)[channel.id] ?? [])], userId);
            const findNeeds = isDirectChannel(channel) ? needsOfDirectChannel : needsOfGroupChannel;
            return {...findNeeds(state, channel, memberships.get(channel.id), knownIds), id: channel.id, knownIds};
        });

        const preferences = conversations.flatMap(conversation => conversation.preferences);
        if (preferences.length) {
            // Not awaited, so the profiles are requested without waiting for the preferences to be
            // saved.
            dispatch(savePreferences(userId, preferences));
        }
        const unknown = conversations.filter(({lacksProfiles}) => lacksProfiles);
        const answers = await Promise.all(unknown.map(({id}) => dispatch(loadChannelProfiles(id))));
        // Keeps the answers that have data. A channel whose request failed is skipped and does not
        // hold up the others.
        const profiles = answers.flatMap(({data}) => (data ? {data} : []));
        const loadedIds = profiles.flatMap(({data}) => data.users.map(byId));
        // People in several conversations are asked for once: known ids [b] and [b, c] with a
        // loaded d give [b, c, d]. Known people of hidden conversations are included.
        const userIds = [...new Set([...conversations.flatMap(({knownIds}) => knownIds), ...loadedIds])];
        // No request is made for an empty list. Without status data the list is empty, and the
        // profiles are still stored.
        const {data: statuses = []} = userIds.length
            ? await dispatch(callServer(client => client.getStatusesByIds(userIds), {report: false}))
            : {};

        const actions: Action[] = [];
        if (profiles.length) {
            actions.push({type: 'RECEIVED_BATCHED_PROFILES_IN_CHANNEL', data: profiles});
        }
        if (statuses.length) {
            actions.push({type: 'RECEIVED_STATUSES', data: statuses});
        }
        // With nothing fetched, no action is dispatched at all.
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_LOAD_SIDEBAR'));
        }
        return {data: true};
    };

/** The same for all stored channels. */
export const loadProfilesForDirect = (): AsyncAction => (dispatch, getState) =>
    dispatch(
        loadSidebar({
            channels: Object.values(getAllChannels(getState())),
            channelMembers: Object.values(getMyChannelMemberships(getState())),
        }),
    );
