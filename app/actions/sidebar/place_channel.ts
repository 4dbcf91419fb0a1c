import type {AsyncAction} from '@/actions/server_call';
import {buildPreference} from '@/actions/users/preferences';
import {getMissingProfilesByIds, getProfilesInGroupChannels} from '@/actions/users/profiles';
import {getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {Preferences} from '@/model/settings/preferences';
import {CategorySorting, CategoryTypes} from '@/model/sidebar/constants';
import {getCurrentUserId} from '@/store/selectors/current';
import {getCategoriesWhere, getCategoryInTeamByType} from '@/store/selectors/sidebar/categories';
import type {Thunk} from '@/store/store';
import {insertMultipleWithoutDuplicates, insertWithoutDuplicates, removeItem} from '@/utils/records';
import {changeSidebar, withCategory} from './change_category';
import {receivedCategories} from './load_categories';

const withChannelOnTop = (category: ChannelCategoryRecord, channelId: string): ChannelCategoryRecord => ({
    ...category,
    channel_ids: insertWithoutDuplicates(category.channel_ids, channelId, 0),
});

/**
 * Adds a new channel to the category in which the server will put it too: a direct or group channel to the direct
 * messages of every team, any other to the channels of its team. A category that the channel already has is kept. With
 * `setOnServer`, the category of a team's channel is also saved on the server. Resolves to false if a team's channel
 * stays where it is. Also loads the members of a direct or group channel, whose names it shows.
 */
export const addChannelToInitialCategory =
    (channel: ChannelRecord, setOnServer = false): AsyncAction<ChannelCategoryRecord[] | false> =>
    async (dispatch, getState) => {
        const state = getState();
        const holders = getCategoriesWhere(state, ({channel_ids}) => channel_ids.includes(channel.id));
        if (isConversation(channel)) {
            if (isDirectChannel(channel)) {
                dispatch(getMissingProfilesByIds([getUserIdFromChannelName(getCurrentUserId(state), channel.name)]));
            } else {
                dispatch(getProfilesInGroupChannels([channel.id]));
            }
            const free = getCategoriesWhere(
                state,
                ({type, team_id}) =>
                    type === CategoryTypes.DIRECT_MESSAGES && !holders.some(holder => holder.team_id === team_id),
            );
            return dispatch(receivedCategories(free.map(category => withChannelOnTop(category, channel.id))));
        }
        const category = getCategoryInTeamByType(state, channel.team_id, CategoryTypes.CHANNELS);
        if (holders.length || !category) {
            return {data: false};
        }
        return setOnServer
            ? dispatch(addChannelToCategory(category.id, channel.id))
            : dispatch(receivedCategories([withChannelOnTop(category, channel.id)]));
    };

/**
 * Adds or removes the favourite preferences of channels in the store only. The server derives them from the categories.
 */
export const storeFavorites =
    (isFavorite: boolean, channelIds: string[]): Thunk =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const data = channelIds.map(id => buildPreference(Preferences.CATEGORY_FAVORITE_CHANNEL, userId, id));
        dispatch({type: isFavorite ? 'RECEIVED_PREFERENCES' : 'DELETED_PREFERENCES', data});
    };

interface Move {
    categoryId: string;
    channelIds: string[];
    newIndex: number;
    setManualSorting: boolean;
}

/** Returns the categories that a move changes, in their new state. */
const applyMove = (
    categories: ChannelCategoryRecord[],
    {categoryId, channelIds, newIndex, setManualSorting}: Move,
): ChannelCategoryRecord[] =>
    categories.flatMap(category => {
        const {id, type, sorting, channel_ids} = category;
        if (id !== categoryId) {
            const remaining = removeItem(channel_ids, ...channelIds);
            return remaining.length < channel_ids.length ? {...category, channel_ids: remaining} : [];
        }
        const becomesManual =
            setManualSorting && type !== CategoryTypes.DIRECT_MESSAGES && sorting === CategorySorting.Default;
        return {
            ...category,
            sorting: becomesManual ? CategorySorting.Manual : sorting,
            channel_ids: insertMultipleWithoutDuplicates(channel_ids, channelIds, newIndex),
        };
    });

/**
 * Moves channels to a position in a category of the same team, here and on the server, and updates which channels are
 * favorites. If the category has the default sorting, it is sorted manually from then on, unless `setManualSorting` is
 * false or it holds the direct messages.
 */
export const moveChannelsToCategory = (
    categoryId: string,
    channelIds: string[],
    newIndex: number,
    setManualSorting = true,
): AsyncAction<ChannelCategoryRecord[]> =>
    withCategory(categoryId, ({type, team_id}) => async (dispatch, getState) => {
        const move = {categoryId, channelIds, newIndex, setManualSorting};
        const stored = getCategoriesWhere(getState(), category => category.team_id === team_id);
        const changed = applyMove(stored, move);
        const result = await dispatch(
            changeSidebar(team_id, {
                change: receivedCategories(changed),
                rollback: receivedCategories(stored.filter(({id}) => changed.some(category => category.id === id))),
                // The server replaces whole lists, which another device may have changed since they were stored.
                async call(client, userId) {
                    const {categories} = await client.getChannelCategories(userId, team_id);
                    // The server refuses the stored ones if the category was deleted there.
                    const latest = categories.some(({id}) => id === categoryId) ? categories : stored;
                    return client.updateChannelCategories(userId, team_id, applyMove(latest, move));
                },
            }),
        );
        if (result.data) {
            const favorites = stored.find(category => category.type === CategoryTypes.FAVORITES)?.channel_ids ?? [];
            const isFavorite = type === CategoryTypes.FAVORITES;
            const moved = isFavorite ? channelIds : channelIds.filter(id => favorites.includes(id));
            dispatch(storeFavorites(isFavorite, moved));
        }
        return result;
    });

export const moveChannelToCategory = (
    categoryId: string,
    channelId: string,
    newIndex: number,
    setManualSorting?: boolean,
) => moveChannelsToCategory(categoryId, [channelId], newIndex, setManualSorting);

/** Moves a channel to the top of a category, and keeps the category's sorting. */
export const addChannelToCategory = (categoryId: string, channelId: string) =>
    moveChannelToCategory(categoryId, channelId, 0, false);
