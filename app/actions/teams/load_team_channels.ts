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
import {getChannelsIdForTeam, getChannelsInTeam} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/legacy_sidebar';
import {getTeamByName} from '@/store/selectors/teams';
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

/**
 * Loads the user's channels of a team, and without waiting what the sidebar shows of them. With `skipDispatch`, the
 * caller puts the channels into a store update of its own. Neither data nor an error means that the server is out of
 * reach, but the team known from before.
 */
export const loadChannelsForTeam =
    (teamId: string, skipDispatch = false, isReconnect = false): AsyncAction<TeamChannels> =>
    async (dispatch, getState, services) => {
        const asked = getState();
        const getReadings = watchReadings(services);
        const team: TeamChannels = {sync: true, teamId, teamChannels: getChannelsIdForTeam(asked, teamId)};
        if (!getCurrentUserId(asked)) {
            return {data: team};
        }
        const request = askForMyChannels(asked, teamId);
        const patience = isReconnect ? dispatch(untilNextResync()) : undefined;
        const {data, error} = await dispatch(insist(quietCall(request), patience));
        if (!data) {
            return {error: getChannelsInTeam(getState())[teamId]?.size ? undefined : error};
        }

        const [channels, received] = data;
        const roleNames = skipDispatch ? [] : roleNamesOf(received);
        const [{data: roles} = {}] = await Promise.all([
            roleNames.length ? dispatch(quietCall(client => client.getRolesByNames(roleNames))) : undefined,
            shouldShowLegacySidebar(asked) ? undefined : dispatch(insist(fetchMyCategories(teamId), patience)),
        ]);
        dispatch(loadGroupData(isReconnect, patience));

        const {known, members, outdated} = reconcile(getState(), teamId, {
            asked,
            beingRead: getReadings(),
            members: received,
        });
        const loaded = {
            ...team,
            teamChannels: known,
            channels,
            channelMembers: members,
            ...(roles && {roles}),
        };
        if (!skipDispatch) {
            const actions: Action[] = [{type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: loaded}];
            if (roles?.length) {
                actions.push({type: 'RECEIVED_ROLES', data: roles});
            }
            dispatch(batchActions(actions, 'BATCH_LOAD_CHANNELS_FOR_TEAM'));
        }
        dispatch(loadSidebar(loaded));
        dispatch(loadUnreadChannelPosts(channels, members));
        for (const id of outdated) {
            dispatch(recountChannel(id));
        }
        return {data: loaded};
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
