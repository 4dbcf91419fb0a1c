import {recountChannel} from '@/actions/channels/load_channel';
import {watchReadings} from '@/actions/channels/mark_channel_read';
import {askForMyChannels, reconcile} from '@/actions/channels/reconcile_channels';
import {loadSidebar} from '@/actions/conversations/load_conversations';
import {type AsyncAction, insist, quietCall} from '@/actions/frame';
import {loadUnreadChannelPosts} from '@/actions/posts/load_unread_channels';
import {fetchMyCategories} from '@/actions/sidebar/load_categories';
import {untilNextResync} from '@/actions/until_answered';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {type RoleRecord, roleNamesOf} from '@/model/roles/roles';
import {type Action, batchActions} from '@/store/actions';
import {getChannelsIdForTeam, getChannelsInTeam, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/legacy_sidebar';
import {getTeamByName} from '@/store/selectors/teams';
import type {Thunk} from '@/store/store';
import type {Patience} from '@/utils/retry';
import {loadGroupData} from './load_team_groups';

interface ChannelsWithMembers {
    channels: ChannelRecord[];
    channelMembers: ChannelMemberRecord[];
}

/** A team as the store takes it. Without a user, there are no channels to tell of. */
export interface TeamChannels extends Partial<ChannelsWithMembers> {
    sync: true;
    teamId: string;
    teamChannels: string[];
    roles?: RoleRecord[];
}

interface TeamNews {
    loaded: TeamChannels & ChannelsWithMembers;
    outdated: string[];
}

const recountChannels =
    (ids: string[]): Thunk =>
    dispatch => {
        for (const id of ids) {
            dispatch(recountChannel(id));
        }
    };

/**
 * Asks for the user's channels of a team. Things go on happening until the answer is used: only then does `getNews` tell
 * what the store lacks, and what to ask for again.
 */
const askForTeam =
    (teamId: string, patience?: Patience): AsyncAction<{received: ChannelMemberRecord[]; getNews: () => TeamNews}> =>
    async (dispatch, getState, services) => {
        const asked = getState();
        const getReadings = watchReadings(services);
        const {data, error} = await dispatch(insist(quietCall(askForMyChannels(asked, teamId)), patience));
        if (!data) {
            return {error};
        }
        const [channels, received] = data;
        const getNews = (): TeamNews => {
            const {known, members, outdated} = reconcile(getState(), teamId, {
                asked,
                beingRead: getReadings(),
                members: received,
            });
            return {loaded: {sync: true, teamId, teamChannels: known, channels, channelMembers: members}, outdated};
        };
        return {data: {received, getNews}};
    };

/**
 * Loads the user's channels of a team, and without waiting what the sidebar shows of them. With `skipDispatch`, the
 * caller puts the channels into a store update of its own. Neither data nor an error means that the server is out of
 * reach, but the team known from before.
 */
export const loadChannelsForTeam =
    (teamId: string, skipDispatch = false, isReconnect = false): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const asked = getState();
        if (!getCurrentUserId(asked)) {
            return {data: {sync: true, teamId, teamChannels: getChannelsIdForTeam(asked, teamId)}};
        }
        const patience = isReconnect ? dispatch(untilNextResync()) : undefined;
        const {data, error} = await dispatch(askForTeam(teamId, patience));
        if (!data) {
            return {error: getChannelsInTeam(getState())[teamId]?.size ? undefined : error};
        }

        const roleNames = skipDispatch ? [] : roleNamesOf(data.received);
        const [{data: roles} = {}] = await Promise.all([
            roleNames.length ? dispatch(quietCall(client => client.getRolesByNames(roleNames))) : undefined,
            shouldShowLegacySidebar(asked) ? undefined : dispatch(insist(fetchMyCategories(teamId), patience)),
        ]);
        dispatch(loadGroupData(isReconnect, patience));

        const {loaded: channels, outdated} = data.getNews();
        const loaded = {...channels, ...(roles && {roles})};
        if (!skipDispatch) {
            const actions: Action[] = [{type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: loaded}];
            if (roles?.length) {
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_LOAD_CHANNELS_FOR_TEAM'));
        }
        dispatch(loadSidebar(loaded));
        dispatch(loadUnreadChannelPosts(loaded.channels, loaded.channelMembers));
        dispatch(recountChannels(outdated));
        return {data: loaded};
    };

/** Catches up on what may have happened since the team was loaded. Only a channel that is new needs more than its counts. */
export const checkTeamChannels =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {data} = await dispatch(askForTeam(teamId));
        if (!data) {
            return;
        }
        const {loaded, outdated} = data.getNews();
        const isNew = ({channel_id}: ChannelMemberRecord) => !getMyChannelMember(getState(), channel_id);
        if (loaded.teamChannels.length && loaded.channelMembers.some(isNew)) {
            await dispatch(loadChannelsForTeam(teamId));
            return;
        }
        dispatch({type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: loaded});
        dispatch(recountChannels(outdated));
    };

/** For links: the store must know the team, and gets its channels. */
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
