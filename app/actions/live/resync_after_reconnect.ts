import {channelStats} from '@/actions/channels/channel_stats';
import {newMessagesLineRemoved, setChannelRetryFailed} from '@/actions/channels/channel_view';
import {loadedTeamsOf} from '@/actions/channels/loaded_teams';
import {readVisibleChannel} from '@/actions/channels/mark_channel_read';
import {openedChannelOf} from '@/actions/channels/opened_channel';
import {warnOfLostChannels} from '@/actions/drafts/save_draft';
import {retryFailedLoads, startLoad} from '@/actions/loads';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import {addJoinedTeams, fetchMe, type LoginPayload, leaveLostTeams} from '@/actions/session/load_me';
import {recountTeams} from '@/actions/teams/recount_teams';
import {enterFirstTeam} from '@/actions/teams/switch_team';
import {refreshThreadsOfAllTeams} from '@/actions/threads/load_threads';
import {startPreferenceMerge} from '@/actions/users/preferences';
import {refreshStatuses} from '@/actions/users/statuses';
import {appBindings} from '@/apps/fetch_bindings';
import {loadCalls} from '@/calls/load_calls';
import {resetVoices} from '@/calls/reset_voices';
import {type Action, batchActions} from '@/store/actions';
import {appsEnabled} from '@/store/selectors/apps';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {isReadSinceMarked} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';
import {leaveLostChannel, refreshChannels} from './events/channel_events';
import {loadMissedUsers} from './missed_users';
import {getResyncState, retryUntilNextResync, startResync} from './resync_state';

/** Marks the app as connected. Also hides the retry bar, because the caller retries failed loads. */
export const markConnected =
    (now: number, batch = 'BATCH_WS_SUCCESS'): Thunk =>
    (dispatch, getState) => {
        const {connected, lastConnectAt, lastDisconnectAt} = getState().websocket;
        const records: Action[] = [{type: 'WEBSOCKET_SUCCESS', timestamp: now}, setChannelRetryFailed(false)];
        if (connected) {
            // Events were missed although the socket stayed open, so the connection counts as new.
            records.unshift({type: 'WEBSOCKET_CLOSED', timestamp: lastDisconnectAt || lastConnectAt});
        }
        dispatch(batchActions(records, batch));
    };

/** Reloads the channel and the thread on the screen, before everything else. */
const reloadScreen =
    (policy: RetryPolicy): Thunk =>
    (dispatch, getState) => {
        const channelId = getCurrentChannelId(getState());
        const threadId = getState().entities.posts.selectedPostId;
        if (channelId) {
            dispatch(loadPostsIfNecessaryWithRetry(channelId, policy));
            dispatch(startLoad(channelStats(channelId)));
        }
        if (threadId) {
            // Replies to old posts can be missing in the channel's new posts.
            dispatch(withRetry(getPostThread(threadId), policy));
        }
        if (channelId && appsEnabled(getState())) {
            dispatch(startLoad(appBindings(getCurrentUserId(getState()), channelId)));
        }
    };

/** Creates the actions that store the user's data. */
const userRecords = (me: LoginPayload): Action[] => [
    {type: 'RECEIVED_ME', data: me.user},
    {type: 'RECEIVED_MY_TEAM_UNREADS', data: me.teamUnreads},
    {type: 'RECEIVED_TEAMS_LIST', data: me.teams},
    {type: 'RECEIVED_MY_TEAM_MEMBERS', data: me.teamMembers},
    {type: 'RECEIVED_ROLES', data: me.roles},
    ...(me.config ? [{type: 'CLIENT_CONFIG_RECEIVED', data: me.config} as const] : []),
    {type: 'RECEIVED_ALL_PREFERENCES', data: me.preferences},
];

/** Stores what a resync has loaded. `before` is the state when it started. */
const storeChanges =
    (before: GlobalState, me: LoginPayload, channels: Action[]): Thunk =>
    (dispatch, getState) => {
        const current = getState();
        dispatch(batchActions([...userRecords(me), ...channels], 'BATCH_WS_RECONNECT'));
        if (getTeamMemberships(current) !== getTeamMemberships(before)) {
            // Events have changed the unread counts during the requests.
            dispatch(recountTeams());
        }
    };

/**
 * Leaves the teams from which the user was removed, and the current channel if it is lost. `loadedTeamId` is the team
 * whose channels were loaded, and `before` the state before they were stored.
 */
const leaveLostPlaces =
    (me: LoginPayload, loadedTeamId: string, before: GlobalState): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        await dispatch(leaveLostTeams(me.teamMembers));
        if (me.teams.length) {
            dispatch(enterFirstTeam());
        }
        // The user may have opened another channel or team meanwhile.
        const state = getState();
        if (loadedTeamId && loadedTeamId === getCurrentTeamId(state)) {
            // No alert says that somebody removed the user, because they may have left the channel on another device.
            dispatch(warnOfLostChannels(before));
            if (!canViewMyChannel(state, getCurrentChannelId(state))) {
                dispatch(leaveLostChannel(loadedTeamId));
            }
        }
    };

/**
 * Called after a reconnect with missed events. Runs a resync, which loads everything that may have changed, and leaves
 * a team or channel from which the user was removed.
 */
export const doReconnect =
    (now: number): AsyncAction =>
    async (dispatch, getState, services) => {
        const {webSocket} = services;
        const before = getState();
        const mergePreferences = dispatch(startPreferenceMerge());
        dispatch(markConnected(now));
        dispatch(resetVoices());
        openedChannelOf(services).loadedId = '';
        loadedTeamsOf(services).clear();
        // The last resync may have ended early, because the app was open only for a moment.
        const resync = getResyncState(services);
        resync.usersMissedSince ||= getState().websocket.lastDisconnectAt;
        const {usersMissedSince} = resync;
        // A change between a response and the first event would be missed, so the requests wait for the first event.
        await webSocket.firstEvent;
        const endResync = dispatch(startResync());
        const policy = dispatch(retryUntilNextResync());
        dispatch(withRetry(loadCalls(), policy));
        const teamId = getCurrentTeamId(getState());
        const channelId = getCurrentChannelId(getState());
        dispatch(reloadScreen(policy));
        // After an outage, the others reconnect at the same time. Only from now on do events report that.
        dispatch(withRetry(refreshStatuses(), policy));
        dispatch(retryFailedLoads());

        const {data: me} = await dispatch(withRetry(fetchMe(), policy));
        if (!me) {
            return {data: true};
        }
        const isMember = me.teamMembers.some(({team_id, delete_at}) => team_id === teamId && !delete_at);
        const channels = isMember ? await dispatch(refreshChannels(teamId, true)) : [];
        if (!endResync()) {
            return {data: true};
        }
        if (isMember) {
            dispatch(refreshThreadsOfAllTeams(policy));
        }
        me.preferences = mergePreferences(me.preferences);
        me.teamMembers = addJoinedTeams(before, getState(), me.teamMembers);
        const countRead = () => getMyChannelMember(getState(), channelId)?.msg_count ?? 0;
        const stored = countRead();
        const beforeStoring = getState();
        dispatch(storeChanges(before, me, channels));
        if (countRead() > stored) {
            // The user has read them on another device.
            dispatch(newMessagesLineRemoved(channelId));
        }
        if (isReadSinceMarked(before, getState(), channelId)) {
            dispatch({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
        }
        dispatch(readVisibleChannel());
        await dispatch(leaveLostPlaces(me, channels.length ? teamId : '', beforeStoring));
        if (usersMissedSince) {
            dispatch(loadMissedUsers(usersMissedSince, policy));
        }
        return {data: true};
    };
