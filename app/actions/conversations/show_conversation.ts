import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import type {AsyncAction} from '@/actions/server_call';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {getMissingProfilesByIds, getProfilesInChannel} from '@/actions/users/profiles';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {get} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';

const {CATEGORY_CHANNEL_OPEN_TIME, CATEGORY_DIRECT_CHANNEL_SHOW, CATEGORY_GROUP_CHANNEL_SHOW} = Preferences;

type ShowCategory = typeof CATEGORY_DIRECT_CHANNEL_SHOW | typeof CATEGORY_GROUP_CHANNEL_SHOW;

/**
 * What shows or hides a conversation in the sidebar: a direct channel goes by the teammate's id, a group channel by its
 * own. One that is opened stays there for a while, though nobody writes.
 */
export function buildShowPreferences(
    category: ShowCategory,
    userId: string,
    name: string,
    isShown: boolean,
    openedChannelId?: string,
): PreferenceRecord[] {
    const show = buildPreference(category, userId, name, String(isShown));
    const now = String(Date.now());
    return openedChannelId ? [show, buildPreference(CATEGORY_CHANNEL_OPEN_TIME, userId, openedChannelId, now)] : [show];
}

const setShown =
    (category: ShowCategory, name: string, isShown: boolean, openedChannelId?: string): AsyncAction =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        return dispatch(
            savePreferences(userId, buildShowPreferences(category, userId, name, isShown, openedChannelId)),
        );
    };

/** For conversations that the user opens. */
export const showDirectChannel = (otherUserId: string, channelId: string) =>
    setShown(CATEGORY_DIRECT_CHANNEL_SHOW, otherUserId, true, channelId);

export const showGroupChannel = (channelId: string) =>
    setShown(CATEGORY_GROUP_CHANNEL_SHOW, channelId, true, channelId);

/** Shows a conversation that is missing in the sidebar, and fetches what is shown of it there. */
const showIfHidden =
    (category: ShowCategory, name: string, fetchShown: AsyncAction<unknown>): AsyncAction =>
    async (dispatch, getState) => {
        if (get(getState(), category, name, 'false') !== 'false') {
            return {data: true};
        }
        dispatch(fetchShown);
        return dispatch(setShown(category, name, true));
    };

export const makeDirectChannelVisibleIfNecessary = (otherUserId: string) =>
    showIfHidden(CATEGORY_DIRECT_CHANNEL_SHOW, otherUserId, getMissingProfilesByIds([otherUserId]));

export const makeGroupMessageVisibleIfNecessary = (channelId: string) =>
    showIfHidden(CATEGORY_GROUP_CHANNEL_SHOW, channelId, async (dispatch, getState) => {
        if (!getMyChannelMember(getState(), channelId)) {
            dispatch(getChannelAndMyMember(channelId));
        }
        return dispatch(getProfilesInChannel(channelId, 0));
    });

/** Takes a conversation out of the sidebar, and off the screen. */
const close =
    ({id}: ChannelRecord, category: ShowCategory, name: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // Hidden from here on, so that it is not chosen again.
        dispatch(setShown(category, name, false));
        if (id === getCurrentChannelId(getState())) {
            await dispatch(selectInitialChannel(getCurrentTeamId(getState())));
        }
    };

export const closeDMChannel =
    (channel: ChannelRecord): Thunk<Promise<void>> =>
    (dispatch, getState) => {
        const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), channel.name);
        return dispatch(close(channel, CATEGORY_DIRECT_CHANNEL_SHOW, teammateId));
    };

export const closeGMChannel = (channel: ChannelRecord) => close(channel, CATEGORY_GROUP_CHANNEL_SHOW, channel.id);
