import {
    getUserIdFromChannelName,
    isDirectChannel,
    isFavoriteChannel,
    isGroupChannel,
    isUnreadChannel,
} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {ClientConfig} from '@/model/server';
import {getPreferenceKey, type PreferenceMap, Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import type {ById} from '@/utils/records';
import type {Lookup} from '@/utils/table';
import {isMinimumServerVersion} from '@/utils/version';

/* Which direct and group channels the sidebar shows: those the user opened and did not let lie for a week. */

const WEEK = 604_800_000;

export const isSwitchedOn = (preferences: PreferenceMap, category: string, name: string): boolean =>
    preferences[getPreferenceKey(category, name)]?.value === 'true';

/** No comparison holds with a value that is no number. */
const timeIn = (preferences: PreferenceMap, category: string, channelId: string): number =>
    Number.parseInt(preferences[getPreferenceKey(category, channelId)]?.value ?? '0', 10);

/** Whether unused conversations close by themselves, by the server's settings and the user's. */
function closesUnused(config: ClientConfig, preferences: PreferenceMap, serverVersion: string): boolean {
    const {CATEGORY_SIDEBAR_SETTINGS, CHANNEL_SIDEBAR_AUTOCLOSE_DMS, AUTOCLOSE_DMS_ENABLED} = Preferences;
    const chosen = preferences[getPreferenceKey(CATEGORY_SIDEBAR_SETTINGS, CHANNEL_SIDEBAR_AUTOCLOSE_DMS)]?.value;
    return (
        (config.CloseUnusedDirectMessages === 'true' || isMinimumServerVersion(serverVersion, 6)) &&
        (chosen ?? AUTOCLOSE_DMS_ENABLED) === AUTOCLOSE_DMS_ENABLED
    );
}

/** How the sidebar is set up, and when and where it is looked at. Without a version, the server counts as an old one. */
export interface SidebarView {
    config: ClientConfig;
    preferences: PreferenceMap;
    currentChannelId?: string;
    now?: number;
    serverVersion?: string;
}

/** What is known of a conversation beside its channel. */
interface Activity {
    lastPostAt?: number;
    /** When the teammate left for good. */
    deactivatedAt?: number;
}

/** The preferences are asked last: their keys are costly to make, and most conversations are decided without them. */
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
        closesUnused(config, preferences, serverVersion);
    if (!mayBeDeserted && !mayBeUnused) {
        return false;
    }
    const openedAt = timeIn(preferences, Preferences.CATEGORY_CHANNEL_OPEN_TIME, channel.id);
    const viewedAt = timeIn(preferences, Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME, channel.id);
    const isDeserted = mayBeDeserted && deactivatedAt > openedAt;
    const isUnused = mayBeUnused && !(openedAt > weekAgo) && !isFavoriteChannel(preferences, channel.id);
    return !(viewedAt > weekAgo) && (isDeserted || isUnused);
}

interface Conversation {
    channel: ChannelRecord;
    lastPost?: PostRecord;
    isUnread?: boolean;
}

export function isDirectChannelVisible(
    teammate: UserRecord | string,
    {channel, lastPost, isUnread = false}: Conversation,
    view: SidebarView,
): boolean {
    const {id, delete_at} = typeof teammate === 'string' ? {id: teammate, delete_at: 0} : teammate;
    return (
        isSwitchedOn(view.preferences, Preferences.CATEGORY_DIRECT_CHANNEL_SHOW, id) &&
        (isUnread || !isAutoClosed(channel, {lastPostAt: lastPost?.create_at, deactivatedAt: delete_at}, view))
    );
}

export const isGroupChannelVisible = (
    {channel, lastPost, isUnread = false}: Conversation,
    view: SidebarView,
): boolean =>
    isSwitchedOn(view.preferences, Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channel.id) &&
    (isUnread || !isAutoClosed(channel, {lastPostAt: lastPost?.create_at}, view));

/** What is stored of all channels and people. */
interface Stored {
    memberships: ById<ChannelMemberRecord>;
    currentUserId: string;
    profiles: Lookup<UserRecord>;
    lastPosts: ById<PostRecord>;
    collapsedThreads: boolean;
}

/** False for the channels of a team. */
export function isGroupOrDirectChannelVisible(
    channel: ChannelRecord,
    {memberships, currentUserId, profiles, lastPosts, collapsedThreads}: Stored,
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
