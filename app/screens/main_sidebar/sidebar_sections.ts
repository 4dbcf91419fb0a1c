import type {MessageId} from '@/i18n/messages';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import {CategoryTypes} from '@/model/sidebar/constants';
import type {SidebarSection} from '@/store/selectors/sidebar/sidebar';

/** What the plus in a section's header leads to. */
export type Addition = 'browse' | 'private' | 'conversation' | 'choice';

export interface ChannelSection {
    id: string;
    title: MessageId | {text: string};
    /** The channels that are drawn. */
    data: string[];
    addition?: Addition;
    /** The user's own section, which can be folded as long as it holds something. */
    category?: Pick<ChannelCategoryRecord, 'id' | 'display_name' | 'collapsed'> & {isEmpty: boolean};
}

interface Permissions {
    canJoinPublic: boolean;
    canCreatePrivate: boolean;
}

const LEGACY_TITLES: Record<SidebarSection['type'], MessageId> = {
    unreads: 'mobile.channel_list.unreads',
    favorite: 'sidebar.favorite',
    public: 'sidebar.channels',
    private: 'sidebar.pg',
    direct: 'sidebar.direct',
    alpha: 'mobile.channel_list.channels',
    recent: 'sidebar.types.recent',
};

const legacyAddition = (type: SidebarSection['type'], {canJoinPublic, canCreatePrivate}: Permissions) =>
    ({
        unreads: undefined,
        favorite: undefined,
        public: canJoinPublic ? 'browse' : undefined,
        private: canCreatePrivate ? 'private' : undefined,
        direct: 'conversation',
        alpha: 'choice',
        recent: 'choice',
    })[type] as Addition | undefined;

/** The fixed sections of servers that know no categories. */
export const legacySections = (sections: readonly SidebarSection[], permissions: Permissions): ChannelSection[] =>
    sections
        .filter(({type, items}) => type !== 'unreads' || items.length > 0)
        .map(({type, items}) => ({
            id: type,
            title: LEGACY_TITLES[type],
            data: items,
            addition: legacyAddition(type, permissions),
        }));

const CATEGORY_TITLES: Partial<Record<string, MessageId>> = {
    [CategoryTypes.FAVORITES]: 'sidebar.favorites',
    [CategoryTypes.CHANNELS]: 'mobile.channel_list.channels',
    [CategoryTypes.DIRECT_MESSAGES]: 'sidebar.direct',
};

/** What is unread comes first; below it the user's categories, of which a folded one shows only the current channel. */
export function categorySections(
    categories: readonly ChannelCategoryRecord[],
    unreadIds: readonly string[],
    currentChannelId: string,
): ChannelSection[] {
    const sections = categories.map(({id, type, display_name, collapsed, channel_ids}): ChannelSection => {
        const ids = channel_ids.filter(channelId => !unreadIds.includes(channelId));
        return {
            id,
            title: CATEGORY_TITLES[type] ?? {text: display_name},
            data: collapsed ? ids.filter(channelId => channelId === currentChannelId) : ids,
            addition: type === CategoryTypes.DIRECT_MESSAGES ? 'conversation' : 'choice',
            category: {id, display_name, collapsed, isEmpty: ids.length === 0},
        };
    });
    const shown = sections.filter(({title, category}) => title !== 'sidebar.favorites' || !category?.isEmpty);
    return unreadIds.length
        ? [{id: 'unreads', title: 'mobile.channel_list.unreads', data: [...unreadIds]}, ...shown]
        : shown;
}
