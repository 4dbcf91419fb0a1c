/*
 * Marks a channel as a favourite or takes the mark away, with one function behind both exports.
 * With the legacy sidebar, the preference is saved or deleted and the work ends there. Otherwise
 * the channel first moves to the matching category, and only then does the preference change in
 * the store.
 */
import type {AsyncAction} from '@/actions/server_call';
import {buildPreference, deletePreferences, savePreferences} from '@/actions/users/preferences';
import {isConversation} from '@/model/channels/channels';
import {Preferences} from '@/model/settings/preferences';
import {CategoryTypes} from '@/model/sidebar/constants';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCategoryInTeamByType} from '@/store/selectors/sidebar/categories';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {addChannelToCategory, storeFavorites} from './place_channel';

/** Servers without categories keep favourites as preferences alone. */
const setFavorite =
    (isFavorite: boolean) =>
    (channelId: string, updateCategory = true): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        if (shouldShowLegacySidebar(state)) {
            const userId = getCurrentUserId(state);
            const value = isFavorite ? 'true' : '';
            const preference = buildPreference(Preferences.CATEGORY_FAVORITE_CHANNEL, userId, channelId, value);
            return dispatch((isFavorite ? savePreferences : deletePreferences)(userId, [preference]));
        }
        const channel = getAllChannels(state)[channelId];
        if (updateCategory && channel) {
            // A channel that is no longer a favourite needs another category: conversations go to
            // the direct messages, others to the channels.
            const defaultType = isConversation(channel) ? CategoryTypes.DIRECT_MESSAGES : CategoryTypes.CHANNELS;
            const type = isFavorite ? CategoryTypes.FAVORITES : defaultType;
            // A channel without a team id is looked up in the current team's categories.
            const category = getCategoryInTeamByType(state, channel.team_id || getCurrentTeamId(state), type);
            // If the team has no such category, the move is skipped without an error and the
            // preference still changes below.
            const {error} = category ? await dispatch(addChannelToCategory(category.id, channelId)) : {};
            // Returning here leaves the favourite preference as it was when the move failed.
            if (error) {
                return {error};
            }
        }
        // A successful move has already updated the favourites, but this also covers the cases in
        // which no move took place.
        dispatch(storeFavorites(isFavorite, [channelId]));
        return {data: true};
    };

/**
 * Adds a channel to the favourites. If `updateCategory` is false, the sidebar category stays, and a server with
 * categories is not told.
 */
export const favoriteChannel = setFavorite(true);

/** Removes a channel from the favourites, like `favoriteChannel`. */
export const unfavoriteChannel = setFavorite(false);
