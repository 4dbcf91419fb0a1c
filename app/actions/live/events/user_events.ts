import {channelStats} from '@/actions/channels/channel_stats';
import {fetchMyChannelMember} from '@/actions/channels/load_channel';
import {removeLostChannels} from '@/actions/channels/lost_channels';
import {recordLeaving} from '@/actions/channels/reconcile_channels';
import {type Load, startLoad} from '@/actions/loads';
import {newestChannelPosts} from '@/actions/posts/loading/load_channel_posts';
import {callServer} from '@/actions/server_call';
import {teamChannels} from '@/actions/teams/open_team';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {followedThreads} from '@/actions/threads/load_threads';
import {getMe} from '@/actions/users/own_profile';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {statusShape} from '@/client/response_shapes';
import {getRoleNames, isGuestUser} from '@/model/roles/roles';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels, getCurrentChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getSelectedPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {loadForEvent} from '../resync_state';
import {fetchChannelAndAddToSidebar, leaveLostChannel, tellRemoved} from './channel_events';
import type {EventActions, EventHandler} from './event_types';
import {forgetInvisibleUsers} from './team_events';

/** Reloads the number of members if it is the current channel, whose header shows it. */
const reloadMemberCount = (state: GlobalState, channelId: string): EventActions =>
    channelId === getCurrentChannelId(state) ? [startLoad(channelStats(channelId))] : [];

/** Removes the users whom a guest can no longer see. Asks the server only once or twice if many leave at once. */
const hiddenUsers: Load = {
    key: 'hidden users',
    run: async (dispatch, getState) => {
        const actions = await dispatch(forgetInvisibleUsers());
        const team_id = getCurrentTeamId(getState());
        const departures = actions.map(
            ({data: {user_id}}): Action => ({type: 'REMOVE_MEMBER_FROM_TEAM', data: {user_id, team_id}}),
        );
        dispatch(batchActions([...actions, ...departures]));
        return {data: true};
    },
};

/** Loads the profile of a user whom a guest may see again, after earlier answers have removed it. */
const showToGuest =
    (userId: string): Thunk<Promise<void>> =>
    async dispatch => {
        await dispatch(startLoad(hiddenUsers));
        dispatch(loadForEvent(getMissingProfilesByIds([userId])));
    };

/**
 * Someone was added to a channel. If it is the signed-in user, a channel of the current team is loaded and added to the
 * sidebar. Without a current channel, also opens one: guests have none until they are added to their first.
 */
export const handleUserAddedEvent: EventHandler<'user_added'> =
    ({data: {user_id, team_id}, broadcast: {channel_id = ''}}) =>
    async (dispatch, getState) => {
        const state = getState();
        const isMe = user_id === getCurrentUserId(state);
        const isNewHere = isMe && team_id === getCurrentTeamId(state);
        return [
            {type: 'CHANNEL_MEMBER_ADDED', data: {channel_id, user_id}},
            ...reloadMemberCount(state, channel_id),
            ...(isNewHere
                ? [...(await dispatch(fetchChannelAndAddToSidebar(channel_id))), startLoad(followedThreads)]
                : []),
            ...(isMe && !isNewHere ? [recountTeamOf(channel_id)] : []),
            ...(isNewHere && !getCurrentChannel(getState()) ? [startLoad(teamChannels(team_id))] : []),
            ...(!isMe && isGuestUser(getCurrentUser(state)) ? [showToGuest(user_id)] : []),
        ];
    };

const isTeamMember =
    (teamId: string): Thunk<Promise<boolean>> =>
    async dispatch => {
        const {data} = await dispatch(callServer(client => client.getMyTeamMembers(), {report: false}));
        return data?.some(({team_id, delete_at}) => team_id === teamId && !delete_at) ?? true;
    };

/** The signed-in user was removed from a channel, or left it on another device. */
const handleOwnRemoval =
    (id: string, removerId?: string): Thunk<Promise<EventActions>> =>
    async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        const channel = getAllChannels(getState())[id];
        const isShown = () => id === getCurrentChannelId(getState());
        const isRead = () => isShown() || getSelectedPost(getState())?.channel_id === id;
        // A user who leaves a team gets this event for each of its channels, and then one for the team, which moves the
        // user.
        const isLost = channel && isRead() && (channel.team_id !== teamId || (await dispatch(isTeamMember(teamId))));
        if (isLost && (await dispatch(fetchMyChannelMember(id))).data) {
            // The event came late: the user has joined the channel again. No events told of the posts in between.
            return [startLoad(newestChannelPosts(id))];
        }
        dispatch(recordLeaving(id));
        dispatch(recountTeamOf(id));
        const isOwnChoice = removerId === getCurrentUserId(getState());
        return [
            ...dispatch(removeLostChannels([id])),
            ...(isLost && isRead() && !isOwnChoice ? [tellRemoved(channel)] : []),
            ...(isLost && isShown() ? [leaveLostChannel(teamId)] : []),
        ];
    };

/**
 * Someone was removed from a channel or has left it. If it is the signed-in user, removes the membership and the posts.
 * If the channel was open, opens the default channel. If someone else has removed the user from an open channel or thread,
 * tells the user. For guests, users whom they can no longer see are removed, too.
 */
export const handleUserRemovedEvent: EventHandler<'user_removed'> =
    ({data, broadcast}) =>
    async (dispatch, getState) => {
        const state = getState();
        const user_id = data.user_id || broadcast.user_id || '';
        const channel_id = data.channel_id || broadcast.channel_id || '';
        return [
            {type: 'CHANNEL_MEMBER_REMOVED', data: {channel_id, user_id}},
            ...(user_id === getCurrentUserId(state)
                ? await dispatch(handleOwnRemoval(channel_id, data.remover_id))
                : reloadMemberCount(state, channel_id)),
            ...(isGuestUser(getCurrentUser(state)) ? [startLoad(hiddenUsers)] : []),
        ];
    };

/** Stores the changed profile of another user, or reloads that of the signed-in user. */
export const handleUserUpdatedEvent: EventHandler<'user_updated'> =
    ({data: {user}}) =>
    (_dispatch, getState) => {
        const me = getCurrentUser(getState());
        if (user.id !== me?.id) {
            return [{type: 'RECEIVED_PROFILES', data: {[user.id]: user}}];
        }
        // The event lacks the fields that only the user may see.
        return user.update_at > me.update_at ? [loadForEvent(getMe())] : [];
    };

/** Loads the permissions of the user's new roles. Does not change the user's record. */
export const handleUserRoleUpdated: EventHandler<'user_role_updated'> = ({data}) => [
    loadRolesIfNeeded(getRoleNames([data])),
];

export const handleStatusChangedEvent: EventHandler<'status_change'> = ({data: {user_id, status}}) => [
    {type: 'RECEIVED_STATUSES', data: [statusShape({user_id, status})]},
];
