/*
 * Opens a channel from a link, which may first mean joining its team and then the channel itself.
 * The team is looked up first, then the channel, and the screen changes at the very end, so a link
 * that fails on the way leaves the current view alone. A team joined along the way is left again
 * if the channel is not entered. Since the steps wait for the server and perhaps for the user, the
 * switch also depends on the navigation still being awaited.
 */
import type {AsyncAction} from '@/actions/frame';
import {setOut} from '@/actions/session/set_out';
import {privateChannelJoinPrompt} from '@/actions/sidebar/channel_visibility';
import {addUserToTeam, getTeamByName, removeUserFromTeam, selectTeam} from '@/actions/teams/teams';
import type {FormatText} from '@/i18n/use_text';
import {isPrivateChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {canViewArchivedChannels, getChannelReachable} from '@/store/selectors/channel_browsing';
import {getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam, getTeamMemberships} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {getChannelByName} from './channel_lookups';
import {joinChannel} from './channel_membership';
import {handleSelectChannel} from './channel_switching';

/** Brings the user into a channel. Null when the user would rather not enter it. */
const enterChannel =
    (channel: ChannelRecord, formatText: FormatText): AsyncAction<ChannelRecord | null> =>
    async (dispatch, getState) => {
        const state = getState();
        // For the open channel or one the user belongs to, neither the prompt nor a join request
        // is needed.
        if (channel.id === getCurrentChannelId(state) || getMyChannelMember(state, channel.id)) {
            return {data: channel};
        }
        if (isPrivateChannel(channel) && !(await dispatch(privateChannelJoinPrompt(channel, formatText))).join) {
            return {data: null};
        }
        // The channel is known by its id, so the team id and the channel name are left empty.
        const {data, error} = await dispatch(joinChannel(getCurrentUserId(state), '', channel.id, ''));
        return data ? {data: data.channel} : {error};
    };

/**
 * Follows a link to a channel, into its team and into the channel where the user is in neither. Whoever does not get into
 * the channel does not stay in the team. The empty team name stands for the current team.
 */
export const handleSelectChannelByName =
    (
        channelName: string,
        teamName: string,
        onUnreachable: ((formatText: FormatText) => void) | undefined,
        formatText: FormatText,
    ): AsyncAction =>
    async (dispatch, getState) => {
        // Taken before the first wait, so that `isAwaited` covers the whole time that the steps
        // below take.
        const isAwaited = dispatch(setOut());
        const begun = getState();
        const userId = getCurrentUserId(begun);
        const {data: team, error} = await dispatch(getTeamByName(teamName || (getCurrentTeam(begun)?.name ?? '')));
        if (!team) {
            onUnreachable?.(formatText);
            return {error};
        }
        // Judged by the state from the start. By the time the team has been joined, a fresh state
        // could already list the membership.
        const isNew = !getTeamMemberships(begun)[team.id];
        // True just when this call added the user, which is what permits the removal further down.
        // If joining the team fails, the channel is still tried, and its error is the one that
        // gets reported.
        const hasJoined = isNew && !(await dispatch(addUserToTeam(team.id, userId))).error;

        const found = await dispatch(getChannelByName(team.id, channelName, canViewArchivedChannels(begun)));
        const entered = found.data ? await dispatch(enterChannel(found.data, formatText)) : found;
        // A channel can be found and entered without error and still not be reachable in the
        // store, so both are checked.
        if (entered.error || !getChannelReachable(getState(), channelName, team.name)) {
            onUnreachable?.(formatText);
        }
        if (!entered.data) {
            // Someone who was in the team before and declines the prompt for a private channel
            // stays in the team.
            if (hasJoined) {
                await dispatch(removeUserFromTeam(team.id, userId));
            }
            // Declining the prompt gives no error and counts as a handled link.
            return entered.error ? {error: entered.error} : {data: true};
        }

        // Read afresh, as the user may have changed team or channel during the waits above.
        const state = getState();
        if (isAwaited()) {
            if (team.id !== getCurrentTeamId(state)) {
                dispatch(selectTeam(team));
            }
            // While the global threads are on screen, the current channel id can already be the
            // wanted one, yet the channel still has to be opened.
            if (entered.data.id !== getCurrentChannelId(state) || getViewingGlobalThreads(state)) {
                dispatch(handleSelectChannel(entered.data.id));
            }
        }
        return {data: true};
    };
