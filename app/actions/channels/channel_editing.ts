/*
 * Creates, changes, archives and restores channels on the server and brings the store in line with
 * the outcome. Creating, archiving and restoring read the state again after the answer, because
 * server events or the user may have changed it during the wait. The edits that send a channel or
 * a patch share one request cycle, in which the server's answer becomes the stored record. Header
 * and purpose updates are different: they go to analytics and the store without a request from
 * here.
 */
import {type AsyncAction, bindClientFunc, serverCall} from '@/actions/frame';
import {addChannelToInitialCategory} from '@/actions/sidebar/categories';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import {General} from '@/model/general';
import {roleNamesOf} from '@/model/roles/roles';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {canViewArchivedChannels} from '@/store/selectors/channel_browsing';
import {getChannelsNameMapInTeam} from '@/store/selectors/channel_lists';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getRedirectChannelNameForTeam} from '@/store/selectors/default_channel';
import {selectChannel} from './channel_lookups';
import {firstMembership} from './channel_records';

const {CHANNEL_USER_ROLE, CHANNEL_ADMIN_ROLE} = General;

/** The server may have told of the channel before it answers, and then knows better what the user is in it. */
export const createChannel =
    (channel: Partial<ChannelRecord>, userId: string): AsyncAction<ChannelRecord> =>
    async (dispatch, getState) => {
        const result = await dispatch(
            serverCall(client => client.createChannel(channel), {onFailure: 'CREATE_CHANNEL_FAILURE'}),
        );
        if (result.data) {
            const actions: Action[] = [];
            // Checked after the answer, so a record that an event has stored in the meantime is
            // not overwritten by this one.
            if (!getAllChannels(getState())[result.data.id]) {
                actions.push({type: 'RECEIVED_CHANNEL', data: result.data});
            }
            // Tested apart from the channel, since the store may have one without the other. A
            // membership that is already there keeps its roles, and the assumed user and admin
            // roles are not written over it.
            if (!getMyChannelMember(getState(), result.data.id)) {
                const data = firstMembership(result.data, userId, `${CHANNEL_USER_ROLE} ${CHANNEL_ADMIN_ROLE}`);
                actions.push({type: 'RECEIVED_MY_CHANNEL_MEMBER', data});
                // The membership merely names its roles; what they permit has to be loaded
                // separately.
                dispatch(loadRolesIfNeeded(roleNamesOf([data])));
            }
            // Sent even when both records were already stored, in which case the batch holds the
            // success action alone.
            dispatch(batchActions([...actions, {type: 'CREATE_CHANNEL_SUCCESS'}]));
            // Follows the batch, so that the channel is in the store by the time the sidebar
            // places it.
            dispatch(addChannelToInitialCategory(result.data));
        }
        return result;
    };

/**
 * Shared by the four edits below. On success the server's version of the channel is stored, not
 * the values that were sent, and a failure is recorded under the same `UPDATE_CHANNEL` name
 * whichever edit was made.
 */
const change = (clientFunc: (client: Client) => Promise<ChannelRecord>) =>
    bindClientFunc<ChannelRecord>({
        clientFunc,
        onRequest: 'UPDATE_CHANNEL_REQUEST',
        onSuccess: ['RECEIVED_CHANNEL', 'UPDATE_CHANNEL_SUCCESS'],
        onFailure: 'UPDATE_CHANNEL_FAILURE',
    });

export const updateChannel = (channel: ChannelRecord) => change(client => client.updateChannel(channel));

export const patchChannel = (channelId: string, patch: Partial<ChannelRecord>) =>
    change(client => client.patchChannel(channelId, patch));

export const convertChannelToPrivate = (channelId: string) =>
    change(client => client.convertChannelToPrivate(channelId));

export const updateChannelPrivacy = (channelId: string, privacy: ChannelType) =>
    change(client => client.updateChannelPrivacy(channelId, privacy));

/** Archives a channel. One that can no longer be read gives way to another on the screen. */
export const deleteChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(serverCall(client => client.deleteChannel(channelId)));
        // Leaves before any change to the store, so a refused request keeps the channel and the
        // selection as they were.
        if (error) {
            return {error};
        }
        const state = getState();
        const viewArchivedChannels = canViewArchivedChannels(state);
        // Judged by the channel that is open now, not at the time of the request. Someone who has
        // moved elsewhere during the wait is left there.
        if (channelId === getCurrentChannelId(state) && !viewArchivedChannels) {
            const teamId = getCurrentTeamId(state);
            const next = getChannelsNameMapInTeam(state, teamId)[getRedirectChannelNameForTeam(state, teamId)];
            // The default channel may not be in the store, and then the selection stays where it
            // is.
            if (next) {
                dispatch(selectChannel(next.id));
            }
        }
        // Dispatched after the selection has moved, so that the open channel is already another
        // one when the store handles the archiving.
        dispatch({type: 'DELETE_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        return {data: true};
    };

/** The store has the channel back as soon as the server tells everyone of it. */
export const unarchiveChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const {error} = await dispatch(serverCall(client => client.unarchiveChannel(channelId)));
        if (error) {
            return {error};
        }
        // Read after the answer, so that the action carries the setting as it is when the store
        // changes.
        const viewArchivedChannels = canViewArchivedChannels(getState());
        dispatch({type: 'UNARCHIVED_CHANNEL_SUCCESS', data: {id: channelId, viewArchivedChannels}});
        return {data: true};
    };

/**
 * Accepts just the two action types whose `data` carries a `channelId`, because the analytics
 * event reports it. It resolves to success without asking the server.
 */
const note =
    (event: string, action: ActionOf<'UPDATE_CHANNEL_HEADER'> | ActionOf<'UPDATE_CHANNEL_PURPOSE'>): AsyncAction =>
    async dispatch => {
        analytics.trackAction(event, {channel_id: action.data.channelId});
        dispatch(action);
        return {data: true};
    };

export const updateChannelHeader = (channelId: string, header: string) =>
    note('action_channels_update_header', {type: 'UPDATE_CHANNEL_HEADER', data: {channelId, header}});

export const updateChannelPurpose = (channelId: string, purpose: string) =>
    note('action_channels_update_purpose', {type: 'UPDATE_CHANNEL_PURPOSE', data: {channelId, purpose}});
