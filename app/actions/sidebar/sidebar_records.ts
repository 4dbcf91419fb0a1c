/*
 * Finds out what the sidebar lacks for each conversation, loads it, and returns the store actions
 * that result. A prepare function for direct or group channels reduces the state to three flags,
 * which `needsOf` turns into preferences to save and profile loads to run. The loader then runs
 * these loads, asks for the statuses of everybody involved, and leaves it to its caller to
 * dispatch the returned actions.
 */
import {collectChannelProfiles, loadChannelProfiles, showConversations} from '@/actions/channels/channel_records';
import {type AsyncAction, quietCall} from '@/actions/frame';
import {buildShowPreferences} from '@/actions/users/preferences';
import {getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {PreferenceRecord} from '@/model/settings/preferences';
import {Preferences} from '@/model/settings/preferences';
import {isDirectChannelVisible, isGroupChannelVisible} from '@/model/sidebar/conversations';
import type {Action, ChannelProfiles} from '@/store/actions';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/preferences';
import {getUser, getUserIdsInChannels} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId, removeItem} from '@/utils/records';

/** What the sidebar lacks of a conversation. */
interface Needs {
    preferences: PreferenceRecord[];
    /**
     * Actions that have not been dispatched yet, so preparing a conversation sends no request.
     */
    profiles: Array<AsyncAction<ChannelProfiles>>;
}

interface Conversation {
    isVisible: boolean;
    /**
     * Something unread that justifies bringing a hidden conversation back. Direct and group
     * channels measure it differently.
     */
    hasNews: boolean;
    isKnown: boolean;
    /** What shows it. */
    preferences: PreferenceRecord[];
}

/**
 * A hidden conversation without news needs nothing, even if its people are unknown. With news it
 * needs the preferences that show it, and also the profiles if they are unknown. A visible one
 * needs at most the profiles.
 */
const needsOf = (channelId: string, {isVisible, hasNews, isKnown, preferences}: Conversation): Needs => ({
    preferences: hasNews && !isVisible ? preferences : [],
    profiles: (hasNews || isVisible) && !isKnown ? [loadChannelProfiles(channelId)] : [],
});

type Prepare = (
    state: GlobalState,
    channel: ChannelRecord,
    member: ChannelMemberRecord | undefined,
    knownIds: string[],
) => Needs;

/**
 * Only mentions count as news here, and a missing membership means no news. The teammate's id
 * comes from the channel name, and it stands in for the user record when the store has none. A
 * conversation with oneself counts as known, because the caller removes the user's own id from
 * `knownIds` and the lookup there would never succeed.
 */
export const prepareDirectChannelSidebar: Prepare = (state, channel, member, knownIds) => {
    const userId = getCurrentUserId(state);
    const teammateId = getUserIdFromChannelName(userId, channel.name);
    return needsOf(channel.id, {
        isVisible: isDirectChannelVisible(
            getUser(state, teammateId) ?? teammateId,
            getConfig(state),
            getMyPreferences(state),
            channel,
            null,
            false,
            getCurrentChannelId(state),
            Date.now(),
            getServerVersion(state),
        ),
        hasNews: member !== undefined && member.mention_count > 0,
        isKnown: teammateId === userId || knownIds.includes(teammateId),
        preferences: buildShowPreferences(
            Preferences.CATEGORY_DIRECT_CHANNEL_SHOW,
            userId,
            teammateId,
            'true',
            channel.id,
        ),
    });
};

/**
 * Unlike in a direct channel, any unread message is news: a member at 8 of 10 messages has some
 * even without a mention. One known member besides the user is enough for the group to count as
 * known, so its profiles are not loaded again.
 */
export const prepareGroupChannelSidebar: Prepare = (state, channel, member, knownIds) =>
    needsOf(channel.id, {
        isVisible: isGroupChannelVisible(
            getConfig(state),
            getMyPreferences(state),
            channel,
            null,
            false,
            Date.now(),
            getServerVersion(state),
        ),
        hasNews: member !== undefined && (member.mention_count > 0 || member.msg_count < channel.total_msg_count),
        isKnown: knownIds.length > 0,
        preferences: buildShowPreferences(
            Preferences.CATEGORY_GROUP_CHANNEL_SHOW,
            getCurrentUserId(state),
            channel.id,
            'true',
            channel.id,
        ),
    });

/** Brings conversations with news into the sidebar, and what it shows of the people in them. */
export const loadSidebarDirectMessagesProfiles =
    (channels: ChannelRecord[], members: ChannelMemberRecord[]): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        // All needs are worked out from this one snapshot, before any of the loads below changes
        // the store.
        const state = getState();
        const memberships = new Map(members.map(member => [member.channel_id, member]));
        // The user's own id is left out, so a group in which the store knows nobody else still
        // gets its profiles loaded.
        const conversations = channels.filter(isConversation).map(channel => ({
            channel,
            knownIds: removeItem([...(getUserIdsInChannels(state)[channel.id] ?? [])], getCurrentUserId(state)),
        }));
        const needs = conversations.map(({channel, knownIds}) => {
            const prepare = isDirectChannel(channel) ? prepareDirectChannelSidebar : prepareGroupChannelSidebar;
            return prepare(state, channel, memberships.get(channel.id), knownIds);
        });

        // Has to finish before the statuses are requested, since the people it loads are among
        // those asked about.
        const profiles = await dispatch(collectChannelProfiles(needs.flatMap(need => need.profiles)));
        const loadedIds = profiles.flatMap(({data}) => data.users.map(byId));
        // The set makes sure that someone who appears in several conversations is asked about
        // once.
        const userIds = [...new Set([...conversations.flatMap(({knownIds}) => knownIds), ...loadedIds])];
        // Without ids no request is made, and an answer without data counts as an empty list, so
        // the other actions are still returned.
        const {data: statuses = []} = userIds.length
            ? await dispatch(quietCall(client => client.getStatusesByIds(userIds)))
            : {};

        const preferences = needs.flatMap(need => need.preferences);
        const actions: Action[] = preferences.length ? [dispatch(showConversations(preferences))] : [];
        if (profiles.length) {
            actions.push({type: 'RECEIVED_BATCHED_PROFILES_IN_CHANNEL', data: profiles});
        }
        if (statuses.length) {
            actions.push({type: 'RECEIVED_STATUSES', data: statuses});
        }
        return actions;
    };
