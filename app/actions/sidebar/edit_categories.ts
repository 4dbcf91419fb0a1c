/*
 * Edits the sidebar categories of a team along two paths. Reordering, renaming and sorting hand
 * `changeSidebar` the new state together with the state read beforehand, so that a refused change
 * can be undone. Muting, creating and deleting wait for the server through `requestInTurn`, and of
 * these only muting writes its result to the store here. Edits that start from a category id take
 * the record, and with it the team id, from the store through `withCategory`, so they end in an
 * error when the store lacks that category.
 */
import type {AsyncAction} from '@/actions/frame';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCategoryIdsForTeam} from '@/store/selectors/sidebar/categories';
import {insertWithoutDuplicates} from '@/utils/records';
import {changeSidebar, withCategory} from './change_category';
import {fromServer, receivedCategoryOrder, requestInTurn} from './load_categories';

/**
 * Sends the complete order of the team rather than the single move. With a stored order of a, b,
 * c, moving c to index 0 yields c, a, b, while a, b, c is kept for the rollback. If the team has
 * no stored order, the list starts out empty.
 */
export const moveCategory =
    (teamId: string, categoryId: string, newIndex: number): AsyncAction<{teamId: string; order: string[]}> =>
    (dispatch, getState) => {
        const former = getCategoryIdsForTeam(getState(), teamId) ?? [];
        const order = insertWithoutDuplicates(former, categoryId, newIndex);
        return dispatch(
            changeSidebar(
                teamId,
                receivedCategoryOrder(teamId, order),
                receivedCategoryOrder(teamId, former),
                (client, userId) => client.updateChannelCategoryOrder(userId, teamId, order),
            ),
        );
    };

const storeCategory = (data: ChannelCategoryRecord): ActionOf<'RECEIVED_CATEGORY'> => ({
    type: 'RECEIVED_CATEGORY',
    data,
});

/**
 * The patch is laid over the whole stored record, because the request carries a full category and
 * not just the changed fields. The untouched record serves as the rollback, so it must not be
 * mutated.
 */
const patchCategory = (categoryId: string, patch: Partial<ChannelCategoryRecord>): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => {
        const patched = {...category, ...patch};
        return changeSidebar(category.team_id, storeCategory(patched), storeCategory(category), (client, userId) =>
            client.updateChannelCategory(userId, category.team_id, patched),
        );
    });

export const renameCategory = (categoryId: string, displayName: string) =>
    patchCategory(categoryId, {display_name: displayName});

export const setCategorySorting = (categoryId: string, sorting: ChannelCategoryRecord['sorting']) =>
    patchCategory(categoryId, {sorting});

/** Its channels are muted with it. */
export const setCategoryMuted = (categoryId: string, muted: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => async dispatch => {
        // Nothing is written to the store before the answer arrives, so a failed request needs no
        // rollback and its error goes back to the caller as it is.
        const result = await dispatch(
            requestInTurn(category.team_id, (client, userId) =>
                client.updateChannelCategory(userId, category.team_id, {...category, muted}),
            ),
        );
        if (result.data) {
            // The channel ids come from the answer, not from the stored category, so the channels
            // that get the new flag are those the server lists in it.
            const channels = result.data.channel_ids.map(
                (channelId): Action => ({type: 'SET_CHANNEL_MUTED', data: {channelId, muted}}),
            );
            // One batch keeps the category and its channels in step, so that neither is shown with
            // the new muted state without the other.
            dispatch(batchActions([storeCategory(fromServer(result.data)), ...channels]));
        }
        return result;
    });

/**
 * Makes no request: the flag lives in the store alone, and `fetchMyCategories` strips it from the
 * categories it receives.
 */
export const setCategoryCollapsed = (categoryId: string, collapsed: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => async dispatch => dispatch(storeCategory({...category, collapsed})));

/** The server tells of new and deleted categories, whereupon all are fetched. */
export const createCategory =
    (teamId: string, displayName: string, channelIds: string[] = []): AsyncAction<ChannelCategoryRecord> =>
    dispatch =>
        dispatch(
            requestInTurn(teamId, (client, userId) =>
                client.createChannelCategory(userId, teamId, {
                    team_id: teamId,
                    user_id: userId,
                    display_name: displayName,
                    channel_ids: channelIds,
                }),
            ),
        );

/**
 * The stored category is needed only for its team id, which selects both the queue and the
 * request. It is not removed from the store here, and success resolves to true instead of the
 * client's answer.
 */
export const deleteCategory = (categoryId: string): AsyncAction =>
    withCategory(categoryId, ({team_id}) =>
        requestInTurn(team_id, async (client, userId) => {
            await client.deleteChannelCategory(userId, team_id, categoryId);
            return true as const;
        }),
    );
