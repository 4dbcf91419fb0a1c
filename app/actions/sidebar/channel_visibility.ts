import type {FormatText} from '@/i18n/use_text';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {findPosts, getLastCreateAt, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PreferenceRecord} from '@/model/settings/preferences';
import {Preferences} from '@/model/settings/preferences';
import {isSwitchedOn} from '@/model/sidebar/conversations';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts} from '@/store/selectors/posts';
import {getMyPreferences} from '@/store/selectors/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {ById} from '@/utils/records';

/** The time since which the store may lack what happened in a channel of which it knows some posts. */
export function getChannelSinceValue(state: GlobalState, channelId: string, postIds: string[]): number {
    const fetchedAt = state.views.channel.lastGetPosts[channelId];
    if (fetchedAt && fetchedAt < state.websocket.lastConnectAt) {
        return fetchedAt;
    }
    // What the server has told since then, it told in order. The user's own posts and those of this device go before.
    const told = findPosts(getAllPosts(state), postIds).filter(
        post => post.user_id !== getCurrentUserId(state) && !isPostPendingOrFailed(post) && !isPostEphemeral(post),
    );
    return getLastCreateAt(told) || (fetchedAt ?? 0);
}

/** Whether the user keeps the conversation in the sidebar, however long it has been silent. */
export const isDirectChannelVisible = (
    currentUserId: string,
    preferences: ById<PreferenceRecord>,
    channel: Pick<ChannelRecord, 'name'>,
): boolean =>
    isSwitchedOn(
        preferences,
        Preferences.CATEGORY_DIRECT_CHANNEL_SHOW,
        getUserIdFromChannelName(currentUserId, channel.name),
    );

export const isGroupChannelVisible = (
    preferences: ById<PreferenceRecord>,
    channel: Pick<ChannelRecord, 'id'>,
): boolean => isSwitchedOn(preferences, Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channel.id);

/** Whether the user finds a channel while in a team: one of the team's, or a conversation kept in the sidebar. */
export function isShownInTeam(state: GlobalState, teamId: string, channelId: string): boolean {
    const channel = getAllChannels(state)[channelId];
    if (!channel || !getMyChannelMember(state, channelId)) {
        return false;
    }
    const preferences = getMyPreferences(state);
    return (
        channel.team_id === teamId ||
        (isDirectChannel(channel) && isDirectChannelVisible(getCurrentUserId(state), preferences, channel)) ||
        (isGroupChannel(channel) && isGroupChannelVisible(preferences, channel))
    );
}

/** Asks before the user enters a private channel that nobody has brought them into. */
export const privateChannelJoinPrompt =
    (channel: Pick<ChannelRecord, 'display_name'>, formatText: FormatText): Thunk<Promise<{join: boolean}>> =>
    async (_dispatch, _getState, {confirm}) => ({
        join: await confirm({
            title: formatText('permalink.show_dialog_warn.title'),
            text: formatText('permalink.show_dialog_warn.description', {channel: channel.display_name}),
            accept: formatText('permalink.show_dialog_warn.join'),
            decline: formatText('permalink.show_dialog_warn.cancel'),
        }),
    });
