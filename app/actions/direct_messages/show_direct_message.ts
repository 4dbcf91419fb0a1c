import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import type {AsyncAction} from '@/actions/server_call';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {getMissingProfilesByIds, getProfilesInChannel} from '@/actions/users/profiles';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {get} from '@/store/selectors/settings/preferences';

/* Shows and hides direct and group channels in the sidebar. */

const {CATEGORY_CHANNEL_OPEN_TIME, CATEGORY_DIRECT_CHANNEL_SHOW, CATEGORY_GROUP_CHANNEL_SHOW} = Preferences;

interface Visibility {
    category: typeof CATEGORY_DIRECT_CHANNEL_SHOW | typeof CATEGORY_GROUP_CHANNEL_SHOW;
    /** The id of the teammate for a direct channel, and of the channel for a group channel. */
    name: string;
    value: 'true' | 'false';
    /** Saves the current time as the open time of this channel, which keeps it in the sidebar for a week. */
    openedChannelId?: string;
}

/** Returns the preferences that show or hide a conversation in the sidebar. */
export function buildShowPreferences(
    userId: string,
    {category, name, value, openedChannelId}: Visibility,
): PreferenceRecord[] {
    const show = buildPreference(category, userId, name, value);
    const now = String(Date.now());
    return openedChannelId ? [show, buildPreference(CATEGORY_CHANNEL_OPEN_TIME, userId, openedChannelId, now)] : [show];
}

const saveVisibility =
    (visibility: Visibility): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        return dispatch(savePreferences(userId, buildShowPreferences(userId, visibility)));
    };

/**
 * Shows ("true") or hides ("false") a direct channel in the sidebar. With `channelId`, it stays there for at least a
 * week.
 */
export const toggleDMChannel = (otherUserId: string, value: Visibility['value'], channelId?: string) =>
    saveVisibility({
        category: CATEGORY_DIRECT_CHANNEL_SHOW,
        name: otherUserId,
        value,
        openedChannelId: channelId,
    });

/** Shows ("true") or hides ("false") a group channel in the sidebar. */
export const toggleGMChannel = (channelId: string, value: Visibility['value']) =>
    saveVisibility({category: CATEGORY_GROUP_CHANNEL_SHOW, name: channelId, value});

/** Shows a group channel in the sidebar for at least a week. */
export const markGroupChannelOpen = (channelId: string) =>
    saveVisibility({
        category: CATEGORY_GROUP_CHANNEL_SHOW,
        name: channelId,
        value: 'true',
        openedChannelId: channelId,
    });

/** Does nothing for a conversation that is in the sidebar already. */
const showIfHidden =
    ({category, name}: Pick<Visibility, 'category' | 'name'>, fetchData: AsyncAction<unknown>): AsyncAction =>
    async (dispatch, getState) => {
        if (get(getState(), category, name, 'false') !== 'false') {
            return {data: true};
        }
        dispatch(fetchData);
        return dispatch(saveVisibility({category, name, value: 'true'}));
    };

/** Shows a hidden direct channel in the sidebar, and loads the other user's profile. */
export const makeDirectChannelVisibleIfNecessary = (otherUserId: string) =>
    showIfHidden({category: CATEGORY_DIRECT_CHANNEL_SHOW, name: otherUserId}, getMissingProfilesByIds([otherUserId]));

/** Shows a hidden group channel in the sidebar, and loads the profiles of its members, and the channel if needed. */
export const makeGroupMessageVisibleIfNecessary = (channelId: string) =>
    showIfHidden({category: CATEGORY_GROUP_CHANNEL_SHOW, name: channelId}, async (dispatch, getState) => {
        if (!getMyChannelMember(getState(), channelId)) {
            dispatch(getChannelAndMyMember(channelId));
        }
        return dispatch(getProfilesInChannel(channelId, 0));
    });
