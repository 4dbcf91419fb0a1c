/*
 * Leads the user from a notification to its team, channel and thread, and sends replies typed into
 * one. Opening first loads missing teams and memberships, then hands over to the selection, which
 * loads a missing channel itself and switches everything in one batch. As requests lie in between,
 * the selection reads the state again and gives up if the opening is no longer awaited or the team
 * is still missing.
 */
import {getChannelAndMyMember} from '@/actions/channels/channel_lookups';
import {markAsViewedAndReadBatch, selectRecords} from '@/actions/channels/channel_switching';
import {type AsyncAction, quietCall} from '@/actions/frame';
import {receivedNewPost, selectPost} from '@/actions/posts/post_records';
import {loadChannelsForTeam} from '@/actions/teams/team_channels';
import {getMyTeamMembers, getMyTeams, getMyTeamUnreads} from '@/actions/teams/teams';
import {handleNotViewingGlobalThreadsScreen} from '@/actions/threads/threads';
import type {PostRecord} from '@/model/posts/types';
import {batchActions} from '@/store/actions';
import {getAllChannels} from '@/store/selectors/channels';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUserId,
    getMyChannelMemberships,
} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {setOut} from './set_out';

/**
 * Both records are needed: the memberships may hold an entry that has only a team's unread counts.
 */
const isMyTeam = (state: GlobalState, teamId: string): boolean =>
    Boolean(getTeam(state, teamId) && getTeamMemberships(state)[teamId]);

const isMyChannel = (state: GlobalState, channelId: string): boolean =>
    Boolean(getAllChannels(state)[channelId] && getMyChannelMemberships(state)[channelId]);

/** Where a notification leads. */
interface OpenedNotification {
    /**
     * Without a team, the current one is used; without a channel, only the team is selected;
     * without a root, no thread is opened.
     */
    payload?: {channel_id?: string; team_id?: string; root_id?: string};
}

/** Opens the team, channel and thread of a notification, loading first what the store lacks. */
export const loadFromPushNotification =
    ({payload}: OpenedNotification, reloadTeamData = false, skipSelect = false): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const teamId = payload?.team_id || getCurrentTeamId(state);
        const loading: Array<Promise<unknown>> = [];
        if (teamId && !isMyTeam(state, teamId)) {
            loading.push(dispatch(getMyTeams()), dispatch(getMyTeamMembers()));
        }
        if (reloadTeamData) {
            loading.push(dispatch(getMyTeamUnreads()), dispatch(loadChannelsForTeam(teamId)));
        }
        // A request that fails with an error result does not stop the opening. The selection
        // checks the team again.
        await Promise.all(loading);

        if (!skipSelect) {
            dispatch(handleSelectTeamAndChannel(teamId, payload?.channel_id ?? ''));
            // Closes a thread that was open before. The notification's own thread is opened only
            // with collapsed threads.
            dispatch(selectPost(''));
            if (payload?.root_id && isCollapsedThreadsEnabled(state)) {
                dispatch(selectPost(payload.root_id));
            }
        }
        return {data: true};
    };

export const handleSelectTeamAndChannel =
    (teamId: string, channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // Taken before the request and asked after it, since the answer can change while the
        // channel loads.
        const isAwaited = dispatch(setOut());
        if (channelId && !isMyChannel(getState(), channelId)) {
            await dispatch(getChannelAndMyMember(channelId));
        }

        // Read again, because the request above may have added the channel and its membership.
        const state = getState();
        const currentTeamId = getCurrentTeamId(state);
        // In a team that could not be loaded, the user would have nowhere to go.
        if (!isAwaited() || (teamId !== currentTeamId && !isMyTeam(state, teamId))) {
            return;
        }
        const channel = getAllChannels(state)[channelId];
        const actions = channelId ? dispatch(markAsViewedAndReadBatch(channelId)) : [];
        if (getViewingGlobalThreads(state)) {
            actions.push(handleNotViewingGlobalThreadsScreen());
        }
        // From team A to a channel in team B, the batch holds the read marks, `SELECT_TEAM` and
        // the channel's records. If both are already current, only the read marks remain.
        if (teamId !== currentTeamId) {
            actions.push({type: 'SELECT_TEAM', data: teamId});
        }
        // `channel` is undefined for an empty id or after a failed load; then the team can still
        // change, but no channel is selected.
        if (channel && channelId !== getCurrentChannelId(state)) {
            actions.push(...selectRecords(state, channel));
        }
        if (actions.length) {
            dispatch(batchActions(actions, 'BATCH_SELECT_TEAM_AND_CHANNEL'));
        }
    };

/** Sends what was typed into a notification. Nothing shows it until the server has it. */
export const createPostForNotificationReply =
    (post: Partial<PostRecord>): AsyncAction<PostRecord> =>
    async (dispatch, getState) => {
        const update_at = Date.now();
        // An id given by the caller is kept. Otherwise user `u1` at time 1700000000000 gets
        // `u1:1700000000000`, the same time as in `update_at`.
        const pending_post_id = post.pending_post_id || `${getCurrentUserId(getState())}:${update_at}`;
        const result = await dispatch(
            quietCall(client => client.createPost({...post, pending_post_id, update_at, create_at: 0})),
        );
        if (result.data) {
            // The setting is read after the request, as it may have changed meanwhile. After a
            // failure the store stays untouched and the caller gets the error.
            dispatch(receivedNewPost(result.data, isCollapsedThreadsEnabled(getState())));
        }
        return result;
    };
