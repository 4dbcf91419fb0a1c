import {getUserIdFromChannelName, isDirectChannel, isFavoriteChannel, isGroupChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {isUnreadChannel} from '@/model/channels/unread_counts';
import type {PostRecord} from '@/model/posts/types';
import type {ClientConfig} from '@/model/server';
import {getPreferenceKey, type PreferenceMap, Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import type {Lookup} from '@/utils/immutable_map';
import type {ById} from '@/utils/records';
import {isMinimumServerVersion} from '@/utils/version';

/* The direct and group channels that the sidebar shows: those that the user opened, and used within the last week. */

export const WEEK = 604_800_000;

export const isPreferenceOn = (preferences: PreferenceMap, category: string, name: string): boolean =>
    preferences[getPreferenceKey(category, name)]?.value === 'true';

/** The time that a preference holds, or NaN, with which every comparison is false. */
const getTime = (preferences: PreferenceMap, category: string, channelId: string): number =>
    Number.parseInt(preferences[getPreferenceKey(category, channelId)]?.value ?? '0', 10);

/** Whether the sidebar closes unused conversations, by the settings of the server and of the user. */
export function closesUnusedConversations(
    config: ClientConfig,
    preferences: PreferenceMap,
    serverVersion: string,
): boolean {
    const {CATEGORY_SIDEBAR_SETTINGS, CHANNEL_SIDEBAR_AUTOCLOSE_DMS, AUTOCLOSE_DMS_ENABLED} = Preferences;
    const chosen = preferences[getPreferenceKey(CATEGORY_SIDEBAR_SETTINGS, CHANNEL_SIDEBAR_AUTOCLOSE_DMS)]?.value;
    return (
        (config.CloseUnusedDirectMessages === 'true' || isMinimumServerVersion(serverVersion, 6)) &&
        (chosen ?? AUTOCLOSE_DMS_ENABLED) === AUTOCLOSE_DMS_ENABLED
    );
}

/** The settings of the sidebar, and what the user looks at. */
export interface SidebarView {
    config: ClientConfig;
    preferences: PreferenceMap;
    currentChannelId?: string;
    now?: number;
    /** Without a version, the server counts as an old one. */
    serverVersion?: string;
}

interface Activity {
    lastPostAt?: number;
    /** When the other user of a direct channel was deactivated. */
    deactivatedAt?: number;
}

/**
 * Whether the sidebar closes a conversation by itself, because the user has not viewed it for a week and either the
 * teammate was deactivated or nobody has used it for a week. The latter closes no favorites, and depends on the
 * settings.
 */
export function isAutoClosed(
    channel: ChannelRecord,
    {lastPostAt = 0, deactivatedAt = 0}: Activity,
    {config, preferences, currentChannelId = '', now = Date.now(), serverVersion = ''}: SidebarView,
): boolean {
    const weekAgo = now - WEEK;
    const mayBeDeserted = deactivatedAt > 0 && channel.id !== currentChannelId;
    const mayBeUnused =
        !(lastPostAt > weekAgo) &&
        (!channel.last_post_at || channel.last_post_at < weekAgo) &&
        closesUnusedConversations(config, preferences, serverVersion);
    if (!mayBeDeserted && !mayBeUnused) {
        return false;
    }
    // Read last, because building the keys of preferences is slow and most conversations don't need them.
    const openedAt = getTime(preferences, Preferences.CATEGORY_CHANNEL_OPEN_TIME, channel.id);
    const viewedAt = getTime(preferences, Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME, channel.id);
    const isDeserted = mayBeDeserted && deactivatedAt > openedAt;
    const isUnused = mayBeUnused && !(openedAt > weekAgo) && !isFavoriteChannel(preferences, channel.id);
    return !(viewedAt > weekAgo) && (isDeserted || isUnused);
}

interface Conversation {
    channel: ChannelRecord;
    lastPost?: PostRecord;
    isUnread?: boolean;
}

/** Whether the sidebar shows a direct channel. `teammate` is an id if the profile is not loaded. */
export function isDirectChannelVisible(
    teammate: UserRecord | string,
    {channel, lastPost, isUnread = false}: Conversation,
    view: SidebarView,
): boolean {
    const {id, delete_at} = typeof teammate === 'string' ? {id: teammate, delete_at: 0} : teammate;
    return (
        isPreferenceOn(view.preferences, Preferences.CATEGORY_DIRECT_CHANNEL_SHOW, id) &&
        (isUnread || !isAutoClosed(channel, {lastPostAt: lastPost?.create_at, deactivatedAt: delete_at}, view))
    );
}

/** Whether the sidebar shows a group channel. */
export const isGroupChannelVisible = (
    {channel, lastPost, isUnread = false}: Conversation,
    view: SidebarView,
): boolean =>
    isPreferenceOn(view.preferences, Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channel.id) &&
    (isUnread || !isAutoClosed(channel, {lastPostAt: lastPost?.create_at}, view));

interface StoredConversations {
    memberships: ById<ChannelMemberRecord>;
    currentUserId: string;
    profiles: Lookup<UserRecord>;
    lastPosts: ById<PostRecord>;
    collapsedThreads: boolean;
}

/** Whether the sidebar shows a conversation; false for the channels of a team. */
export function isGroupOrDirectChannelVisible(
    channel: ChannelRecord,
    {memberships, currentUserId, profiles, lastPosts, collapsedThreads}: StoredConversations,
    view: SidebarView,
): boolean {
    const isUnread = isUnreadChannel(memberships, channel, collapsedThreads);
    const conversation = {channel, lastPost: lastPosts[channel.id], isUnread};
    if (isDirectChannel(channel)) {
        const teammateId = getUserIdFromChannelName(currentUserId, channel.name);
        return isDirectChannelVisible(profiles.get(teammateId) ?? teammateId, conversation, view);
    }
    return isGroupChannel(channel) && isGroupChannelVisible(conversation, view);
}
