/*
 * Loads channels again whose counts may be wrong, with one load per channel at a time. A set per
 * services marks the running loads, and keepUnseen gets the channel once its load has ended.
 */
import {withRetry} from '@/actions/server_call';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import {keepUnseen} from './keep_unseen';
import {getChannelAndMyMember} from './load_channel';

const runningRecountsOf = perServices('channel recounts', () => new Set<string>());

/** Loads a channel again because its message counts may be wrong. Does nothing if that is running already. */
export const recountChannel =
    (channelId: string): Thunk<Promise<void>> =>
    async (dispatch, _getState, services) => {
        const running = runningRecountsOf(services);
        if (!running.has(channelId)) {
            // Set before the await, so that a second call meanwhile finds it.
            running.add(channelId);
            await dispatch(withRetry(getChannelAndMyMember(channelId)));
            running.delete(channelId);
            dispatch(keepUnseen(channelId));
        }
    };

export const recountChannels =
    (channelIds: string[]): Thunk =>
    dispatch => {
        for (const id of channelIds) {
            // Not awaited, so the loads overlap.
            dispatch(recountChannel(id));
        }
    };
