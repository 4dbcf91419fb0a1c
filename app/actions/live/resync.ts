/*
 * Repairs the store after a connection is made or found to have missed events. It first records
 * the connection and waits until the socket is listening, then starts loading the visible channel
 * and the open thread while it asks for the user's own data and the channels of the team. Those
 * answers are collected and stored in one batch, provided this resync still counts. The steps
 * after that read the renewed store: marking as read, leaving a team, and moving away from a
 * channel that is gone.
 */
import {setChannelRetryFailed} from '@/actions/channels/channel_view';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import {leaveTeamIfRemoved, loadMe} from '@/actions/session/load_me';
import {enterFirstTeam} from '@/actions/teams/select_team';
import {refreshThreads} from '@/actions/threads/threads';
import {beginResync, untilNextResync} from '@/actions/until_answered';
import {withNewerChoices} from '@/actions/users/preferences';
import {checkForModifiedUsers} from '@/actions/users/profiles';
import {isArchivedChannel} from '@/model/channels/channels';
import {type Action, batchActions} from '@/store/actions';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getUnreadChannelIds} from '@/store/selectors/channels/unreads';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {refreshChannels} from './channel_events';
import {isBeingRead} from './post_events';

/** Whether the channel on the screen is one that the user can no longer read. */
function hasLostChannel(state: GlobalState): boolean {
    const channelId = getCurrentChannelId(state);
    const channel = getAllChannels(state)[channelId];
    return (
        !channel ||
        !getMyChannelMember(state, channelId) ||
        (isArchivedChannel(channel) && !canViewArchivedChannels(state))
    );
}

/** Brings everything up to date, after events that nobody will send again. */
export const doReconnect =
    (now: number): AsyncAction =>
    async (dispatch, getState, {events, webSocket}) => {
        // This state from before the requests is needed twice later: to tell which preferences
        // were changed in the meantime, and to name a channel that the new data no longer
        // contains.
        const asked = getState();
        const {connected, lastConnectAt, lastDisconnectAt} = asked.websocket;
        const begin: Action[] = [{type: 'WEBSOCKET_SUCCESS', timestamp: now}, setChannelRetryFailed(false)];
        // unshift puts the closing before the success, so the batch ends with the connection
        // standing. An earlier disconnect time is kept; with lastDisconnectAt at 0 and
        // lastConnectAt at 500, the gap starts at 500.
        if (connected) {
            // Events got lost on a line that stands. Only from here on is it known to tell everything.
            begin.unshift({type: 'WEBSOCKET_CLOSED', timestamp: lastDisconnectAt || lastConnectAt});
        }
        dispatch(batchActions(begin, 'BATCH_WS_SUCCESS'));
        // What happens between an answer and the first event, nobody would tell.
        await webSocket.listening;
        // The function returned here is called once the answers are in, and a false result means
        // that they are not to be stored.
        const endResync = dispatch(beginResync());
        const retryPolicy = dispatch(untilNextResync());
        const teamId = getCurrentTeamId(getState());
        // Team and channel are fixed before the long waits. If the user moves on meanwhile,
        // isBeingRead compares this id with the channel then current, so the old one is not marked
        // as read.
        const channelId = getCurrentChannelId(getState());
        if (channelId) {
            // What the user is looking at comes first.
            dispatch(loadPostsIfNecessaryWithRetry(channelId, retryPolicy));
        }
        const threadId = getState().entities.posts.selectedPostId;
        if (threadId) {
            // Its replies need not be among the channel's posts.
            dispatch(withRetry(getPostThread(threadId), retryPolicy));
        }
        const {data: me} = await dispatch(withRetry(loadMe(undefined, false, true), retryPolicy));
        // Without the user's data nothing further is stored, and the app goes on with what it had.
        if (!me) {
            return {data: true};
        }
        const actions: Action[] = [
            {type: 'RECEIVED_ME', data: me.user},
            {type: 'RECEIVED_MY_TEAM_UNREADS', data: me.teamUnreads},
            {type: 'RECEIVED_TEAMS_LIST', data: me.teams},
            {type: 'RECEIVED_MY_TEAM_MEMBERS', data: me.teamMembers},
            {type: 'RECEIVED_ROLES', data: me.roles},
        ];
        if (me.config) {
            actions.push({type: 'CLIENT_CONFIG_RECEIVED', data: me.config});
        }
        // An ended membership can still be in the list, with the time of its end in delete_at.
        // Only an entry for this team where that is 0 or absent counts.
        const isMember = me.teamMembers.some(({team_id, delete_at}) => team_id === teamId && !delete_at);
        // These are records that are not stored yet. They join the others in the batch below, so
        // that teams, roles and channels change together.
        const channels = isMember ? await dispatch(refreshChannels(teamId, true)) : [];
        // This has to come after the last wait for data and before the first answer is stored, or
        // outdated answers could overwrite newer ones.
        if (!endResync()) {
            return {data: true};
        }
        if (isMember) {
            dispatch(refreshThreads(retryPolicy));
        }
        const preferences = withNewerChoices(asked, getState(), me.preferences);
        actions.push({type: 'RECEIVED_ALL_PREFERENCES', data: preferences}, ...channels);
        dispatch(batchActions(actions, 'BATCH_WS_RECONNECT'));
        // Unread channels are known only from the batch just stored, so this check cannot come
        // earlier.
        if (getUnreadChannelIds(getState()).includes(channelId) && isBeingRead(getState(), channelId)) {
            dispatch(markChannelViewedAndRead(channelId));
        }
        await dispatch(leaveTeamIfRemoved(me.teamMembers));
        if (!teamId && me.teams.length) {
            dispatch(enterFirstTeam());
        }
        // An empty list means that no fresh channels came, and then a channel missing from the
        // store proves nothing.
        if (channels.length && hasLostChannel(getState())) {
            // The batch may have removed the channel, so its name is looked up in the earlier
            // state if the present one lacks it.
            const channel = getAllChannels(getState())[channelId] ?? getAllChannels(asked)[channelId];
            // For an archived channel, or one found in neither state, no removal is announced, but
            // the switch to the default channel still follows.
            if (channel && !isArchivedChannel(channel)) {
                events.emit('removed_from_channel', channel.display_name);
            }
            events.emit('switch_to_default_channel', teamId);
        }
        // Without an earlier disconnect there was no gap in which changes to users could have been
        // missed.
        if (getState().websocket.lastDisconnectAt) {
            dispatch(withRetry(checkForModifiedUsers(), retryPolicy));
        }
        return {data: true};
    };
