import {getPreferenceKey, type PreferenceMap, Preferences} from '@/model/settings/preferences';

/** Whether the channel has a favorite preference other than "false". `isFavoriteChannel` requires "true". */
export const isChannelFavorite = (preferences: PreferenceMap, channelId: string): boolean => {
    const preference = preferences[getPreferenceKey(Preferences.CATEGORY_FAVORITE_CHANNEL, channelId)];
    return preference !== undefined && preference.value !== 'false';
};
