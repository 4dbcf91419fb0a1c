import {channelsBeingArchivedOf} from '@/actions/channels/archive_channel';
import {keepUnseen} from '@/actions/channels/keep_unseen';
import {fetchChannelWithMember, receivedChannelWithMember} from '@/actions/channels/load_channel';
import {loadChannelsForTeam, receivedTeamChannels} from '@/actions/channels/load_team_channels';
import {readElsewhere} from '@/actions/channels/mark_channel_read';
import {isChannelInView} from '@/actions/channels/opened_channel';
import {replaceChannel} from '@/actions/channels/switch_channel';
import {getMarkedReadAt, recordReading, runningReportsOf} from '@/actions/channels/view_reports';
import {rescueFailedPosts} from '@/actions/drafts/save_draft';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {addChannelToInitialCategory} from '@/actions/sidebar/place_channel';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {getRolesByNames, loadRolesIfNeeded} from '@/actions/users/roles';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {getRoleNames} from '@/model/roles/roles';
import type {Action} from '@/store/actions';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {
    getAllChannels,
    getChannelNameWithTeam,
    getCurrentChannel,
    getMyChannelMember,
} from '@/store/selectors/channels/channels';
import {countUnseen, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getSelectedPost} from '@/store/selectors/posts/posts';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {Thunk} from '@/store/store';
import {loadForEvent} from '../resync_state';
import type {EventActions, EventHandler} from './event_types';

/** Loads a channel, and returns the actions that store it and add it to the sidebar, or none if it can't be loaded. */
export const fetchChannelAndAddToSidebar =
    (channelId: string): Thunk<Promise<EventActions>> =>
    async (dispatch, getState) => {
        const {data: mine} = await dispatch(loadForEvent(fetchChannelWithMember(channelId)));
        if (!mine) {
            return [];
        }
        return [
            ...receivedChannelWithMember(mine),
            loadRolesIfNeeded(getRoleNames([mine.member])),
            ...(shouldShowLegacySidebar(getState()) ? [] : [addChannelToInitialCategory(mine.channel)]),
        ];
    };

/**
 * Runs `loadChannelsForTeam`, and returns the actions that store the channels, or none if they can't be loaded. With
 * `isReconnect`, failed requests are retried until the next resync, and only groups that have changed since the
 * disconnect are loaded.
 */
export const refreshChannels =
    (teamId: string, isReconnect = false): Thunk<Promise<Action[]>> =>
    async dispatch => {
        const {data: {channels, channelMembers, ...team} = {}} = await dispatch(
            loadChannelsForTeam(teamId, true, isReconnect),
        );
        if (!channels || !channelMembers) {
            return [];
        }
        if (channelMembers.length) {
            // The permissions of stored roles may have changed, too.
            dispatch(loadForEvent(getRolesByNames(getRoleNames(channelMembers))));
        }
        return dispatch(receivedTeamChannels({...team, teamId, channels, channelMembers}));
    };

/** Tells the user that somebody has removed them from a channel. */
export const tellRemoved =
    ({display_name}: ChannelRecord): Thunk =>
    (_dispatch, _getState, {events}) =>
        events.emit('removed_from_channel', display_name);

/** Opens the team's default channel in place of a channel that the user has lost. */
export const leaveLostChannel =
    (teamId: string): Thunk =>
    (_dispatch, _getState, {events}) =>
        events.emit('switch_to_default_channel', teamId);

/** Loads a new channel and adds it to the sidebar, if it belongs to the current team. */
export const handleChannelCreatedEvent: EventHandler<'channel_created'> =
    ({data: {channel_id: channelId, team_id: teamId}}) =>
    async (dispatch, getState) =>
        teamId === getCurrentTeamId(getState()) && !getAllChannels(getState())[channelId]
            ? dispatch(fetchChannelAndAddToSidebar(channelId))
            : [];

/**
 * Tells the user that somebody has archived the open channel, or that of the open thread. Otherwise, they could go on
 * writing in the channel that opens next without noticing. The alert also appears above other screens, because the form
 * for the channel's header closes with the channel.
 */
const tellArchived =
    (channelId: string): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const openId = getViewingGlobalThreads(state) ? '' : getCurrentChannelId(state);
        const isOpen = [openId, getSelectedPost(state)?.channel_id].includes(channelId);
        if (isOpen && !channelsBeingArchivedOf(services).has(channelId)) {
            const values = {channelName: getChannelNameWithTeam(state, channelId)};
            services.tell({title: 'mobile.user_removed.title', text: 'mobile.user_removed.archived_message', values});
        }
    };

/**
 * A channel was archived. If archived channels are hidden, its failed posts move into its draft, and the default
 * channel opens if this one was open.
 */
export const handleChannelDeletedEvent: EventHandler<'channel_deleted'> =
    ({data: {channel_id: id, delete_at: deleteAt}, broadcast: {team_id = ''}}) =>
    (dispatch, getState) => {
        const viewArchivedChannels = canViewArchivedChannels(getState());
        if (!viewArchivedChannels) {
            dispatch(tellArchived(id));
            dispatch(rescueFailedPosts(id));
        }
        return [
            {type: 'RECEIVED_CHANNEL_DELETED', data: {id, deleteAt, team_id, viewArchivedChannels}},
            ...(viewArchivedChannels ? [] : [replaceChannel(id)]),
            // Avoids a request by every member of the team who has not stored the channel.
            ...(team_id === getCurrentTeamId(getState()) ? [] : [recountTeamOf(id)]),
        ];
    };

/**
 * Stores that a channel of the current team is no longer archived, and reloads the user's channels there. Of another
 * team, only the unread counts change.
 */
export const handleChannelUnarchiveEvent: EventHandler<'channel_restored'> =
    ({data: {channel_id: id, team_id}, broadcast}) =>
    async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        if (broadcast.team_id !== teamId) {
            return [recountTeamOf(id)];
        }
        const viewArchivedChannels = canViewArchivedChannels(getState());
        return [
            {type: 'RECEIVED_CHANNEL_UNARCHIVED', data: {id, team_id, deleteAt: 0, viewArchivedChannels}},
            ...(await dispatch(refreshChannels(teamId))),
            // A guest may have no other channel.
            ...(getCurrentChannel(getState()) ? [] : [leaveLostChannel(teamId)]),
        ];
    };

export const handleChannelUpdatedEvent: EventHandler<'channel_updated'> =
    ({data: {channel}}) =>
    () =>
        channel ? [{type: 'RECEIVED_CHANNEL', data: channel}] : [];

/** A public channel was made private. */
export const handleChannelConvertedEvent: EventHandler<'channel_converted'> =
    ({data}) =>
    (_dispatch, getState) => {
        const channel = getAllChannels(getState())[data.channel_id];
        return channel ? [{type: 'RECEIVED_CHANNEL', data: {...channel, type: General.PRIVATE_CHANNEL}}] : [];
    };

/**
 * Marks a channel as read that the user has marked as unread, if the server has a later view from another device. The
 * event of an earlier view on this device can arrive late.
 */
export const readIfViewedSince =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {data: mine} = await dispatch(loadForEvent(fetchChannelWithMember(channelId)));
        const state = getState();
        const viewedAt = getMyChannelMember(state, channelId)?.last_viewed_at ?? 0;
        // Another request may have stored the view already.
        const isRead = mine && (mine.member.last_viewed_at > viewedAt || !countUnseen(state, channelId).messages);
        if (isRead && isManuallyUnread(state, channelId)) {
            dispatch({type: 'CHANNEL_READ', data: {channelId, until: mine.member.last_viewed_at}});
            dispatch(clearChannelNotifications(channelId));
        }
    };

/**
 * The user has read a channel. If that was on another device, marks it as read and removes its notifications. The event about
 * a report of this device can arrive after its answer: then, `keepUnseen` finds out what the user has seen.
 */
export const handleChannelViewedEvent: EventHandler<'channel_viewed'> =
    ({data: {channel_id: channelId}, broadcast}) =>
    (dispatch, getState, services) => {
        const state = getState();
        const isReportedHere = runningReportsOf(services).has(channelId);
        const isMine = broadcast.user_id === getCurrentUserId(state);
        const isMarked = isManuallyUnread(state, channelId);
        const isUncertain =
            getMarkedReadAt(services, channelId) > 0 &&
            countUnseen(state, channelId).messages > 0 &&
            !dispatch(isChannelInView(channelId));
        return [
            // The unread counts in running requests are outdated now.
            recordReading(channelId),
            ...(isMine && isMarked ? [readIfViewedSince(channelId)] : []),
            ...(isMine && isUncertain ? [keepUnseen(channelId)] : []),
            ...(isMine && !isMarked && !isReportedHere && !isUncertain
                ? [...readElsewhere(state, channelId), clearChannelNotifications(channelId)]
                : []),
            recountTeamOf(channelId),
        ];
    };

/** The user's membership in a channel has changed. Muting a channel also changes the unread counts of its team. */
export const handleChannelMemberUpdatedEvent: EventHandler<'channel_member_updated'> =
    ({data: {channelMember: member}}) =>
    () => [
        {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
        recountTeamOf(member.channel_id),
        loadRolesIfNeeded(getRoleNames([member])),
    ];

/** Reloads a channel whose permissions have changed, or loads a direct channel that another user has created. */
export const handleChannelSchemeUpdatedEvent: EventHandler<'channel_scheme_updated' | 'direct_added'> =
    ({broadcast: {channel_id: channelId = ''}}) =>
    dispatch =>
        dispatch(fetchChannelAndAddToSidebar(channelId));

export const handleDirectAddedEvent = handleChannelSchemeUpdatedEvent;
