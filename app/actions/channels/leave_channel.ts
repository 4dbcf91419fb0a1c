import {type AsyncAction, callServer} from '@/actions/server_call';
import {applyAndUndo, toBeGone} from '@/actions/undo';
import {analytics} from '@/analytics';
import type {ChannelRecord} from '@/model/channels/types';
import {batchActions} from '@/store/actions';
import {getAllChannels, getMyChannelMember as getStoredMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCategoriesWhere, getCategory} from '@/store/selectors/sidebar/categories';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {insertWithoutDuplicates} from '@/utils/records';
import {comeOrGo} from './join_channel';
import {leaveRecords, myChannelRecords} from './reading_records';
import {selectDefaultChannel} from './switch_channel';

/** Gives a channel back the place that it had in the sidebar. */
const restorePlaces =
    (before: GlobalState, channelId: string): Thunk =>
    (dispatch, getState) => {
        const holders = getCategoriesWhere(before, ({channel_ids}) => channel_ids.includes(channelId));
        const data = holders.flatMap(({id, channel_ids}) => {
            const category = getCategory(getState(), id);
            const index = channel_ids.indexOf(channelId);
            return category
                ? {...category, channel_ids: insertWithoutDuplicates(category.channel_ids, channelId, index)}
                : [];
        });
        dispatch({type: 'RECEIVED_CATEGORIES', data});
    };

/** The channel is gone at once, and back when the server refuses. Its posts are loaded anew when it is opened. */
const withdraw =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const userId = getCurrentUserId(state);
        const channel = getAllChannels(state)[channelId];
        const member = getStoredMember(state, channelId);
        if (!channel || !member) {
            return {error: new Error(`The user is in no channel "${channelId}".`)};
        }
        analytics.trackAction('action_channels_leave', {channel_id: channelId});
        return dispatch(
            applyAndUndo(
                batchActions(leaveRecords(state, channelId)),
                callServer(client => toBeGone(client.removeFromChannel(userId, channelId)), {report: false}),
                before => (undo, getState) => {
                    const stored = getAllChannels(getState())[channelId] ?? channel;
                    undo(batchActions(myChannelRecords(getState(), {channel: stored, member})));
                    undo(restorePlaces(before, channelId));
                },
            ),
        );
    };

/** Leaves a channel. If it is on the screen, another one takes its place first. */
export const leaveChannel = ({id}: Pick<ChannelRecord, 'id'>, reset = false): AsyncAction =>
    comeOrGo(id, async (dispatch, getState) => {
        const teamId = getCurrentTeamId(getState());
        dispatch({type: 'REMOVE_LAST_CHANNEL_FOR_TEAM', data: {teamId, channelId: id}});
        if (reset || id === getCurrentChannelId(getState())) {
            await dispatch(selectDefaultChannel(teamId));
        }
        const leaving = dispatch(withdraw(id));
        if (id === getCurrentChannelId(getState())) {
            // It was itself the one to open in its team. Now that is another.
            await dispatch(selectDefaultChannel(teamId));
        }
        return leaving;
    });
