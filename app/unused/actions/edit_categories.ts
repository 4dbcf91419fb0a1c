/*
 * Edits the sidebar's channel categories: their order, fields, muting and collapsing, as well as
 * creating and deleting them. Order and field edits hand `changeSidebar` the store change, the
 * action that undoes it and the server call. Muting, creating and deleting queue a request through
 * `queueCategoryRequest`, with no store change up front. Field edits, muting and deleting start
 * from a category id alone, and `withCategory` supplies the record that names the team.
 */
import type {AsyncAction} from '@/actions/server_call';
import {changeSidebar, withCategory} from '@/actions/sidebar/change_category';
import {setCategoryCollapsed} from '@/actions/sidebar/collapse_category';
import {queueCategoryRequest, receivedCategoryOrder, withoutCollapsed} from '@/actions/sidebar/load_categories';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCategoryIdsForTeam} from '@/unused/selectors/categories';
import {insertWithoutDuplicates} from '@/utils/records';

/** Optimistic update: moves a category to another position in the sidebar. */
export const moveCategory =
    (teamId: string, categoryId: string, newIndex: number): AsyncAction<{teamId: string; order: string[]}> =>
    (dispatch, getState) => {
        // Kept for the rollback, which puts back the whole earlier order. If the team has no
        // stored order, both the new order and the rollback start from an empty list.
        const before = getCategoryIdsForTeam(getState(), teamId) ?? [];
        const order = insertWithoutDuplicates(before, categoryId, newIndex);
        return dispatch(
            changeSidebar(teamId, {
                change: receivedCategoryOrder(teamId, order),
                rollback: receivedCategoryOrder(teamId, before),
                call: (client, userId) => client.updateChannelCategoryOrder(userId, teamId, order),
            }),
        );
    };

const receivedCategory = (data: ChannelCategoryRecord): ActionOf<'RECEIVED_CATEGORY'> => ({
    type: 'RECEIVED_CATEGORY',
    data,
});

/** Optimistic update: changes the given fields of a category. */
export const patchCategory = (
    categoryId: string,
    patch: Partial<ChannelCategoryRecord>,
): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => {
        // The server gets the full record, not just the patch. A patch of `{sorting}` keeps the
        // display name and channel ids as they are, but a key that is present with the value
        // undefined would overwrite the stored one. `category` itself stays unchanged, so that it
        // can serve as the rollback.
        const patched = {...category, ...patch};
        return changeSidebar(category.team_id, {
            change: receivedCategory(patched),
            rollback: receivedCategory(category),
            call: (client, userId) => client.updateChannelCategory(userId, category.team_id, patched),
        });
    });

export const renameCategory = (categoryId: string, displayName: string) =>
    patchCategory(categoryId, {display_name: displayName});

export const setCategorySorting = (categoryId: string, sorting: ChannelCategoryRecord['sorting']) =>
    patchCategory(categoryId, {sorting});

/** Mutes or unmutes a category with all of its channels, once the server has accepted it. */
export const setCategoryMuted = (categoryId: string, muted: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => async dispatch => {
        const result = await dispatch(
            queueCategoryRequest(category.team_id, (client, userId) =>
                client.updateChannelCategory(userId, category.team_id, {...category, muted}),
            ),
        );
        if (result.data) {
            // The channels come from the server's answer, not from the record read before the
            // request. An answer with three channel ids gives a batch of four actions: one for the
            // category and three for its channels.
            const channels = result.data.channel_ids.map(
                (channelId): Action => ({type: 'SET_CHANNEL_MUTED', data: {channelId, muted}}),
            );
            dispatch(batchActions([receivedCategory(withoutCollapsed(result.data)), ...channels]));
        }
        return result;
    });

/* A new or deleted category reaches the store with the server's event, after which all categories are fetched. */

export const createCategory = (
    teamId: string,
    displayName: string,
    channelIds: string[] = [],
): AsyncAction<ChannelCategoryRecord> =>
    queueCategoryRequest(teamId, (client, userId) =>
        client.createChannelCategory(userId, teamId, {
            team_id: teamId,
            user_id: userId,
            display_name: displayName,
            channel_ids: channelIds,
        }),
    );

export const deleteCategory = (categoryId: string): AsyncAction =>
    withCategory(categoryId, ({team_id}) =>
        queueCategoryRequest(team_id, async (client, userId) => {
            await client.deleteChannelCategory(userId, team_id, categoryId);
            // Reached only if the deletion did not throw. The action then resolves to plain
            // success instead of the server's answer.
            return true as const;
        }),
    );

export const collapseCategory = (categoryId: string) => setCategoryCollapsed(categoryId, true);

export const expandCategory = (categoryId: string) => setCategoryCollapsed(categoryId, false);
