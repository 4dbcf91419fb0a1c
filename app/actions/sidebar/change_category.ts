import type {AsyncAction} from '@/actions/server_call';
import {applyAndUndo} from '@/actions/undo';
import type {Client} from '@/client/client';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import type {Action} from '@/store/actions';
import {getCategory} from '@/store/selectors/sidebar/categories';
import {fetchMyCategories, getCategoryState, requestInTurn} from './load_categories';

/** Changes the sidebar before the server has agreed. */
export const changeSidebar =
    <A extends Action & {data: unknown}>(
        teamId: string,
        action: A,
        opposite: A,
        call: (client: Client, userId: string) => Promise<unknown>,
    ): AsyncAction<A['data']> =>
    async dispatch => {
        const {error} = await dispatch(
            applyAndUndo(
                action,
                requestInTurn(teamId, call),
                (_before, changed) => (dispatch, getState) =>
                    getCategoryState(getState()) === getCategoryState(changed)
                        ? dispatch(opposite)
                        : // Once more has changed, only the server can say how things stand.
                          dispatch(fetchMyCategories(teamId)),
            ),
        );
        return error ? {error} : {data: action.data};
    };

/** For what is done to a category that has to be in the store. */
export const withCategory =
    <T>(categoryId: string, act: (category: ChannelCategoryRecord) => AsyncAction<T>): AsyncAction<T> =>
    async (dispatch, getState) => {
        const category = getCategory(getState(), categoryId);
        return category ? dispatch(act(category)) : {error: new Error(`There is no category "${categoryId}".`)};
    };
