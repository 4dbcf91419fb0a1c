/*
 * Keeps the read and unread state of channels in step between server and store as the user moves
 * between them. viewChannel waits for the server and then updates the store, while
 * markChannelAsRead updates the store at once and lets its request run alongside. Both pass the
 * channel left behind through readOnLeaving, and what that returns is used for the request as well
 * as for the records. The records for both channels go out as one batch.
 */
import {type AsyncAction, serverCall} from '@/actions/frame';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {roleNamesOf} from '@/model/roles/roles';
import {Preferences} from '@/model/settings/preferences';
import {batchActions} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getInt} from '@/store/selectors/preferences';
import {isManuallyUnread} from '@/store/selectors/unreads';
import type {Thunk} from '@/store/store';
import * as records from './channel_records';
import {readOnLeaving, readRecords, viewedRecords} from './reading_records';

const HOUR = 3_600_000;

/** The time is kept to tell which conversations lie unused for days, so hours do not matter. */
const saveViewTime =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        const category = Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME;
        const userId = getCurrentUserId(getState());
        const now = Date.now();
        // Saves at most once in three hours for a channel: after a save at 12:00, a view at 14:30
        // changes nothing and one at 15:01 saves again.
        if (getInt(getState(), category, channelId) < now - 3 * HOUR) {
            dispatch(savePreferences(userId, [buildPreference(category, userId, channelId, String(now))]));
        }
    };

/** The user looks at a channel, coming from another. */
export const markChannelAsViewed =
    (channelId: string, prevChannelId?: string): Thunk<{data: true}> =>
    (dispatch, getState) => {
        const state = getState();
        const viewed = [channelId, readOnLeaving(state, prevChannelId)];
        // The records of both channels are worked out from the same state, before any of them is
        // applied.
        const actions = viewed.flatMap(id => viewedRecords(state, id));
        if (actions.length) {
            dispatch(batchActions(actions));
            dispatch(loadRolesIfNeeded(roleNamesOf(viewed.flatMap(id => getMyChannelMember(state, id) ?? []))));
        }
        return {data: true};
    };

export const viewChannel =
    (channelId: string, prevChannelId?: string): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(saveViewTime(channelId));
        const left = readOnLeaving(getState(), prevChannelId);
        const {error} = await dispatch(serverCall(client => client.viewMyChannel(channelId, left)));
        // After a refusal the store keeps its unread state, although the time of the view may have
        // been saved already.
        return error ? {error} : dispatch(markChannelAsViewed(channelId, left));
    };

/** Nothing stays unread in the channel, nor in the one that the user comes from. Nobody waits for the server. */
export const markChannelAsRead =
    (channelId: string, prevChannelId?: string, updateViewOnServer = true): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const left = readOnLeaving(state, prevChannelId);
        if (updateViewOnServer) {
            dispatch(serverCall(client => client.viewMyChannel(channelId, left)));
        }
        const actions = [channelId, left].flatMap(id => readRecords(state, id));
        if (isManuallyUnread(state, channelId)) {
            actions.push({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
        }
        if (actions.length) {
            dispatch(batchActions(actions));
        }
        return {data: true};
    };

/**
 * Changes the store alone. A root post that mentions the user gives three records with amount 1
 * and amountRoot 1; without the mention there are two, and without isRoot amountRoot is 0.
 */
export const markChannelAsUnread =
    (teamId: string, channelId: string, mentions?: string | string[], isRoot?: boolean): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(batchActions(records.markChannelAsUnread(getState(), teamId, channelId, mentions, isRoot)));
        return {data: true};
    };
