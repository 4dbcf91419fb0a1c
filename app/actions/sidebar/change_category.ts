import {updateOptimistically} from '@/actions/optimistic_update';
import {type AsyncAction, callServer} from '@/actions/server_call';
import type {Client} from '@/client/client';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getCategory} from '@/store/selectors/sidebar/categories';
import {categoryQueueOf, fetchMyCategories, getCategoryState} from './load_categories';

interface SidebarChange<A> {
    change: A;
    rollback: A;
    call: (client: Client, userId: string) => Promise<unknown>;
}

/** Optimistic update of a team's categories: changes the store at once and rolls back when the server refuses. */
export const changeSidebar =
    <A extends Action & {data: unknown}>(
        teamId: string,
        {change, rollback, call}: SidebarChange<A>,
    ): AsyncAction<A['data']> =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const {error} = await dispatch(
            updateOptimistically(
                change,
                callServer(client => call(client, userId)),
                (_before, changed) => (dispatch, getState) =>
                    getCategoryState(getState()) === getCategoryState(changed)
                        ? dispatch(rollback)
                        : // A rollback would overwrite later changes, so the categories are fetched again.
                          dispatch(fetchMyCategories(teamId)),
                categoryQueueOf(teamId),
            ),
        );
        return error ? {error} : {data: change.data};
    };

/** Runs an action with a stored category. Fails when the store doesn't hold it. */
export const withCategory =
    <T>(categoryId: string, act: (category: ChannelCategoryRecord) => AsyncAction<T>): AsyncAction<T> =>
    async (dispatch, getState) => {
        const category = getCategory(getState(), categoryId);
        return category ? dispatch(act(category)) : {error: new Error(`There is no category "${categoryId}".`)};
    };
