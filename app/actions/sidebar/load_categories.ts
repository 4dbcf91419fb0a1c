import {inTurn} from '@/actions/in_turn';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {ChannelCategoryRecord, OrderedChannelCategories} from '@/model/channels/types';
import {type ActionOf, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

export const receivedCategoryOrder = (teamId: string, order: string[]): ActionOf<'RECEIVED_CATEGORY_ORDER'> => ({
    type: 'RECEIVED_CATEGORY_ORDER',
    data: {teamId, order},
});

export const receivedCategories = (data: ChannelCategoryRecord[]): ActionOf<'RECEIVED_CATEGORIES'> => ({
    type: 'RECEIVED_CATEGORIES',
    data,
});

/** Whether a category is collapsed is this device's own affair, whatever the server says of it. */
const fromServer = ({collapsed: _, ...category}: ChannelCategoryRecord): ChannelCategoryRecord => category;

/** Requests for a team's categories wait for one another: they carry whole lists, which the next one builds on. */
export const requestInTurn =
    <T>(teamId: string, call: (client: Client, userId: string) => Promise<T>): AsyncAction<T> =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        return dispatch(
            inTurn(
                `categories of ${teamId}`,
                callServer(client => call(client, userId)),
            ),
        );
    };

export const getCategoryState = (state: GlobalState) => state.entities.channelCategories;

export const fetchMyCategories =
    (teamId: string): AsyncAction<OrderedChannelCategories> =>
    async (dispatch, getState) => {
        const known = getCategoryState(getState());
        const result = await dispatch(
            requestInTurn(teamId, (client, userId) => client.getChannelCategories(userId, teamId)),
        );
        if (!result.data) {
            return result;
        }
        if (getCategoryState(getState()) !== known) {
            // The answer may not know what changed here while it was on its way.
            return dispatch(fetchMyCategories(teamId));
        }
        const {categories, order} = result.data;
        dispatch(batchActions([receivedCategories(categories.map(fromServer)), receivedCategoryOrder(teamId, order)]));
        return result;
    };
