import {loadedTeamsOf} from '@/actions/channels/loaded_teams';
import {removeLostChannels} from '@/actions/channels/lost_channels';
import {reconcile, requestMyChannels, watchMemberships} from '@/actions/channels/reconcile_channels';
import {recountChannels} from '@/actions/channels/recount_channel';
import {countsUnseenAsRead} from '@/actions/channels/view_reports';
import {loadSidebar} from '@/actions/direct_messages/load_direct_messages';
import {retryUntilNextResync} from '@/actions/live/resync_state';
import {clearReadNotifications} from '@/actions/notifications/clear_notifications';
import {loadUnreadChannelPosts} from '@/actions/posts/loading/load_unread_channels';
import {type AsyncAction, callServer, withRetry} from '@/actions/server_call';
import {leaveLostTeams} from '@/actions/session/load_me';
import {fetchMyCategories} from '@/actions/sidebar/load_categories';
import {loadGroupData} from '@/actions/teams/load_team_groups';
import {getMyTeamMembers} from '@/actions/teams/load_teams';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {getRoleNames, type RoleRecord} from '@/model/roles/roles';
import {isPermanentError} from '@/model/server_error';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getChannelsIdForTeam, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {getTeamByName} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';

interface ChannelsWithMembers {
    channels: ChannelRecord[];
    channelMembers: ChannelMemberRecord[];
}

/** The data of `RECEIVED_MY_CHANNELS_WITH_MEMBERS`. Without a signed-in user, it has no channels. */
export interface TeamChannels extends Partial<ChannelsWithMembers> {
    /** Removes the memberships in `teamChannels` that are not in `channelMembers`. */
    sync: true;
    teamId: string;
    /** The ids of the user's channels at the time of the request. */
    teamChannels: string[];
    roles?: RoleRecord[];
}

interface TeamUpdate {
    loaded: TeamChannels & ChannelsWithMembers;
    outdatedIds: string[];
}

/**
 * Requests the user's channels of a team. Events may change the store before the response is used, so `getUpdate`
 * compares the two only when it is called: it returns the data to store, and the ids of channels to fetch again.
 */
const requestTeamChannels =
    (
        teamId: string,
        retryPolicy?: RetryPolicy,
    ): AsyncAction<{received: ChannelMemberRecord[]; getUpdate: () => TeamUpdate}> =>
    async (dispatch, getState, services) => {
        const before = getState();
        const getChanges = watchMemberships(services);
        const {data, error} = await dispatch(
            withRetry(callServer(requestMyChannels(before, teamId), {report: false}), retryPolicy),
        );
        if (!data) {
            return {error};
        }
        const {channels, members: received} = data;
        const getUpdate = (): TeamUpdate => {
            const {readIds, leftIds} = getChanges();
            const readUnseen = received.filter(member => dispatch(countsUnseenAsRead(member)));
            const {previousIds, members, outdatedIds} = reconcile(getState(), teamId, {
                stateAtRequest: before,
                readIds: [...readIds, ...readUnseen.map(({channel_id}) => channel_id)],
                leftIds,
                members: received,
            });
            const loaded = {sync: true, teamId, teamChannels: previousIds, channels, channelMembers: members} as const;
            return {loaded, outdatedIds};
        };
        return {data: {received, getUpdate}};
    };

/**
 * Returns the actions that store a team's loaded channels, and remove those that the user has lost. Dispatch them at once,
 * as the channels count as up to date from now on.
 */
export const receivedTeamChannels =
    (data: ActionOf<'RECEIVED_MY_CHANNELS_WITH_MEMBERS'>['data'] & {teamId: string}): Thunk<Action[]> =>
    (dispatch, _getState, services) => {
        loadedTeamsOf(services).add(data.teamId);
        const keptIds = new Set(data.channelMembers.map(({channel_id}) => channel_id));
        const lostIds = (data.teamChannels ?? []).filter(id => !keptIds.has(id));
        // Without events, a public channel may have been made private before the user was removed. If it is still public,
        // a search loads it again.
        const lost = dispatch(removeLostChannels(lostIds)).map(({type, data: channel}) => ({
            type,
            data: {...channel, type: General.PRIVATE_CHANNEL},
        }));
        return [{type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data}, ...lost];
    };

/**
 * Loads the user's channels in a team, direct and group channels included, and the sidebar categories. In the
 * background, also loads missing users, unread posts and the current team's groups, and removes the notifications of
 * read channels. With `skipDispatch`, the caller stores the channels and loads their roles. Otherwise, they are stored
 * even if the result is an error because roles or categories are missing. With `isReconnect`, failed requests are
 * retried until the next resync.
 */
export const loadChannelsForTeam =
    (teamId: string, skipDispatch = false, isReconnect = false): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const before = getState();
        const requestedAt = Date.now();
        if (!getCurrentUserId(before)) {
            return {data: {sync: true, teamId, teamChannels: getChannelsIdForTeam(before, teamId)}};
        }
        const retryPolicy = isReconnect ? dispatch(retryUntilNextResync()) : undefined;
        const {data, error} = await dispatch(requestTeamChannels(teamId, retryPolicy));
        if (!data) {
            return {error};
        }

        const roleNames = skipDispatch ? [] : getRoleNames(data.received);
        const [rolesResult, categoriesResult] = await Promise.all([
            roleNames.length
                ? dispatch(callServer(client => client.getRolesByNames(roleNames), {report: false}))
                : undefined,
            shouldShowLegacySidebar(before) ? undefined : dispatch(withRetry(fetchMyCategories(teamId), retryPolicy)),
        ]);
        dispatch(loadGroupData(isReconnect, retryPolicy));

        const {loaded: channels, outdatedIds} = data.getUpdate();
        const roles = rolesResult?.data;
        const loaded = {...channels, ...(roles && {roles})};
        if (!skipDispatch) {
            const actions = dispatch(receivedTeamChannels(loaded));
            if (roles?.length) {
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_LOAD_CHANNELS_FOR_TEAM'));
        }
        dispatch(loadSidebar(loaded));
        dispatch(loadUnreadChannelPosts(loaded.channels, loaded.channelMembers));
        dispatch(clearReadNotifications(loaded.channels, loaded.channelMembers, requestedAt));
        dispatch(recountChannels(outdatedIds));
        const missing = rolesResult?.error ?? categoriesResult?.error;
        return missing && !skipDispatch ? {error: missing} : {data: loaded};
    };

/**
 * Updates the channels of a team after events may have been missed. Runs `loadChannelsForTeam` if the user has a new
 * channel, and leaves the team if the user was removed from it.
 */
export const checkTeamChannels =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {data, error} = await dispatch(requestTeamChannels(teamId));
        const update = data?.getUpdate();
        if (!update?.loaded.channels.some(({team_id}) => team_id === teamId)) {
            // Members have at least the default channel, so the user was probably removed from the team.
            const {data: members} = update || isPermanentError(error) ? await dispatch(getMyTeamMembers()) : {};
            if (members) {
                await dispatch(leaveLostTeams(members));
            }
            return;
        }
        const {loaded, outdatedIds} = update;
        const isNew = ({channel_id}: ChannelMemberRecord) => !getMyChannelMember(getState(), channel_id);
        if (loaded.teamChannels.length && loaded.channelMembers.some(isNew)) {
            await dispatch(loadChannelsForTeam(teamId));
            return;
        }
        dispatch(batchActions(dispatch(receivedTeamChannels(loaded))));
        dispatch(recountChannels(outdatedIds));
    };

/**
 * Loads the channels of the team in a link, unless it is the current team. For a team that the store lacks, calls
 * `onUnknownTeam` and resolves to an error. Without `onUnknownTeam`, such a team is ignored. So is a failed load.
 */
export const loadChannelsByTeamName =
    (teamName: string, onUnknownTeam?: () => void): AsyncAction =>
    async (dispatch, getState) => {
        const team = getTeamByName(getState(), teamName);
        if (teamName && !team && onUnknownTeam) {
            onUnknownTeam();
            return {error: true};
        }
        if (team && team.id !== getCurrentTeamId(getState())) {
            await dispatch(loadChannelsForTeam(team.id));
        }
        return {data: true};
    };
