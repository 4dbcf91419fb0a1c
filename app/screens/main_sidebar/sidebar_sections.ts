import type {MessageId} from '@/i18n/messages';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import {CategoryTypes} from '@/model/sidebar/constants';
import type {SidebarSection} from '@/store/selectors/sidebar/legacy_sections';

/** The action of the plus button in the header of a section. "choice" opens a menu with the other actions. */
export type AddAction = 'browse' | 'private' | 'conversation' | 'choice';

export interface ChannelSection {
    id: string;
    title: MessageId | {text: string};
    /** The ids of the visible channels. */
    data: string[];
    /** Left out while it has no channels. */
    isOptional?: boolean;
    addAction?: AddAction;
    /** The category of the section, if it has one. An empty category can't be collapsed. */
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

const getLegacyAddAction = (type: SidebarSection['type'], {canJoinPublic, canCreatePrivate}: Permissions) =>
    ({
        unreads: undefined,
        favorite: undefined,
        public: canJoinPublic ? 'browse' : undefined,
        private: canCreatePrivate ? 'private' : undefined,
        direct: 'conversation',
        alpha: 'choice',
        recent: 'choice',
    })[type] as AddAction | undefined;

/** Returns the sections for servers without categories. */
export const legacySections = (sections: readonly SidebarSection[], permissions: Permissions): ChannelSection[] =>
    sections.map(({type, items}) => ({
        id: type,
        title: LEGACY_TITLES[type],
        data: items,
        isOptional: type === 'unreads',
        addAction: getLegacyAddAction(type, permissions),
    }));

const CATEGORY_TITLES: Partial<Record<string, MessageId>> = {
    [CategoryTypes.FAVORITES]: 'sidebar.favorites',
    [CategoryTypes.CHANNELS]: 'mobile.channel_list.channels',
    [CategoryTypes.DIRECT_MESSAGES]: 'sidebar.direct',
};

/**
 * Returns a section with the unread channels, then the categories with the other channels. A collapsed category shows
 * only the current channel.
 */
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
            isOptional: type === CategoryTypes.FAVORITES && ids.length === 0,
            addAction: type === CategoryTypes.DIRECT_MESSAGES ? 'conversation' : 'choice',
            category: {id, display_name, collapsed, isEmpty: ids.length === 0},
        };
    });
    return [{id: 'unreads', title: 'mobile.channel_list.unreads', data: [...unreadIds], isOptional: true}, ...sections];
}
