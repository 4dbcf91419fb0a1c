import {isConversation} from '@/model/channels/channels';
import {isGroupOrDirectChannelVisible} from '@/model/sidebar/conversations';
import {getAllChannels, getStoredChannel} from '@/store/selectors/channels/channels';
import {getConfig} from '@/store/selectors/config';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId, getMyChannelMemberships, getUsers} from '@/store/selectors/current';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getMyPreferences, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {withSidebarNames} from '@/store/selectors/sidebar/sidebar_channels';
import type {GlobalState} from '@/store/state';

/** All stored direct and group channels, also hidden ones. */
export const getDirectAndGroupChannels = withSidebarNames(
    createIdsSelector([getAllChannels], channels => Object.values(channels).filter(isConversation)),
);

/**
 * Whether the sidebar shows a conversation; false for the channels of a team. Unlike `getDirectChannels`, ignores the
 * server's version and which channel is open.
 */
export function getGroupOrDirectChannelVisibility(state: GlobalState, channelId: string): boolean {
    const channel = getStoredChannel(state, channelId);
    const stored = {
        memberships: getMyChannelMemberships(state),
        currentUserId: getCurrentUserId(state),
        profiles: getUsers(state),
        lastPosts: getLastPostPerChannel(state),
        collapsedThreads: isCollapsedThreadsEnabled(state),
    };
    const view = {config: getConfig(state), preferences: getMyPreferences(state)};
    return channel !== undefined && isGroupOrDirectChannelVisible(channel, stored, view);
}
