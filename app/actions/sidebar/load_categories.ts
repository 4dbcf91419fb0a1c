import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {ChannelCategoryRecord, OrderedChannelCategories} from '@/model/channels/types';
import {type ActionOf, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/*
 * This folder handles the categories of the channel sidebar. This file loads them, place_channel.ts moves channels,
 * and unused/actions/edit_categories.ts changes the categories themselves.
 */

export const receivedCategoryOrder = (teamId: string, order: string[]): ActionOf<'RECEIVED_CATEGORY_ORDER'> => ({
    type: 'RECEIVED_CATEGORY_ORDER',
    data: {teamId, order},
});

export const receivedCategories = (data: ChannelCategoryRecord[]): ActionOf<'RECEIVED_CATEGORIES'> => ({
    type: 'RECEIVED_CATEGORIES',
    data,
});

/** Removes the collapsed flag, which each device keeps for itself. */
export const withoutCollapsed = ({collapsed: _, ...category}: ChannelCategoryRecord): ChannelCategoryRecord => category;

export const categoryQueueOf = (teamId: string): string => `categories of ${teamId}`;

/** Sends requests for a team's categories one at a time, because each carries whole lists that the next builds on. */
export const queueCategoryRequest =
    <T>(teamId: string, call: (client: Client, userId: string) => Promise<T>): AsyncAction<T> =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        return dispatch(
            runInQueue(
                categoryQueueOf(teamId),
                callServer(client => call(client, userId)),
            ),
        );
    };

export const getCategoryState = (state: GlobalState) => state.entities.channelCategories;

/** Loads the user's sidebar categories in a team, and stores them with their order. */
export const fetchMyCategories =
    (teamId: string): AsyncAction<OrderedChannelCategories> =>
    async (dispatch, getState) => {
        const known = getCategoryState(getState());
        const result = await dispatch(
            queueCategoryRequest(teamId, (client, userId) => client.getChannelCategories(userId, teamId)),
        );
        if (!result.data) {
            return result;
        }
        if (getCategoryState(getState()) !== known) {
            // The answer may be older than a change made here during the request.
            return dispatch(fetchMyCategories(teamId));
        }
        const {categories, order} = result.data;
        dispatch(
            batchActions([receivedCategories(categories.map(withoutCollapsed)), receivedCategoryOrder(teamId, order)]),
        );
        return result;
    };
