import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {selectPost} from '@/actions/posts/select_post';
import {type AsyncAction, withRetry} from '@/actions/server_call';
import {getMyTeamMembers, getMyTeams, getMyTeamUnreads} from '@/actions/teams/load_teams';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {untilAnswered} from '@/actions/until_answered';
import type {PushNotification} from '@/model/notifications';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getMyChannelMemberships} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/*
 * This folder handles notifications: opening one, removing those of a channel that was read, and the number on the
 * app's icon. Push messages arrive in platform/service_worker.ts and init/push_notifications.ts.
 */

const isMyTeam = (state: GlobalState, teamId: string): boolean =>
    Boolean(getTeam(state, teamId) && getTeamMemberships(state)[teamId]);

const isMyChannel = (state: GlobalState, channelId: string): boolean =>
    Boolean(getAllChannels(state)[channelId] && getMyChannelMemberships(state)[channelId]);

/**
 * Opens the channel of a notification, after loading what the store lacks. With collapsed threads, also selects its
 * thread, without opening that screen. `reloadTeamData` reloads the team's channels and the unread counts of all teams.
 * With `skipSelect`, nothing is opened.
 */
export const loadFromPushNotification =
    ({payload}: PushNotification, reloadTeamData = false, skipSelect = false): AsyncAction =>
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
        await Promise.all(loading);

        if (!skipSelect) {
            const {channel_id = '', root_id = ''} = payload ?? {};
            const opensThread = root_id !== '' && isCollapsedThreadsEnabled(state);
            const arriving = dispatch(handleSelectTeamAndChannel(teamId, channel_id, {opensThread}));
            dispatch(selectPost(''));
            await arriving;
            // The thread screen requires that its channel is the current one.
            if (opensThread && getCurrentChannelId(getState()) === channel_id) {
                dispatch(selectPost(root_id));
            }
        }
        return {data: true};
    };

/**
 * Opens a channel in a team, and loads it if necessary. If there is none or it can't be loaded, opens the channel that
 * the user last viewed in the team, unless the team is open already.
 */
export const handleSelectTeamAndChannel =
    (teamId: string, channelId: string, {opensThread = false} = {}): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const isLatest = dispatch(startNavigation());
        if (channelId && !isMyChannel(getState(), channelId)) {
            await dispatch(withRetry(getChannelAndMyMember(channelId), {...untilAnswered(isLatest), retries: 3}));
        }

        const state = getState();
        const currentTeamId = getCurrentTeamId(state);
        // A team that could not be loaded has no channels to show.
        if (!isLatest() || (teamId !== currentTeamId && !isMyTeam(state, teamId))) {
            return;
        }
        if (getAllChannels(state)[channelId]) {
            await dispatch(handleSelectChannel(channelId, {teamId, opensThread}));
        } else {
            await dispatch(handleTeamChange(teamId));
        }
    };
