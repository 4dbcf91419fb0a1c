import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {closeMainSideMenu, showModal} from '@/navigation/helpers';
import {showBottomSheetWithOptions} from '@/navigation/open/bottom_sheet';
import type {ScreenId, ScreenProps} from '@/navigation/screens';
import type {Addition, ChannelSection} from './sidebar_sections';

/** Opens a screen in place of the drawer, with a button that closes it. */
function open<N extends ScreenId>(name: N, id: MessageId, closeButton: string, passProps = {} as ScreenProps[N]) {
    closeMainSideMenu();
    showModal(name, {id}, passProps, {topBar: {leftButtons: [{id: closeButton, icon: 'close'}]}});
}

interface Permissions {
    canJoinPublic: boolean;
    canCreatePublic: boolean;
    canCreatePrivate: boolean;
}

/** What the plus in a section's header does. */
export function addChannels(
    addition: Addition,
    category: ChannelSection['category'],
    {canJoinPublic, canCreatePublic, canCreatePrivate}: Permissions,
    text: FormatText,
): void {
    const categoryId = category?.id;
    const browse = () => open('MoreChannels', 'more_channels.title', 'close-more-channels', {categoryId});
    const create = (channelType: 'O' | 'P', title: MessageId) =>
        open('CreateChannel', title, 'close-new-channel', {channelType, categoryId});
    const openConversation = () => open('MoreDirectMessages', 'mobile.more_dms.title', 'close-dms');

    const choose = () => {
        const choices = [
            {isOffered: canJoinPublic, text: text('more_channels.title'), icon: 'globe', run: browse},
            {
                isOffered: canCreatePublic || canCreatePrivate,
                text: text('mobile.create_channel'),
                icon: 'plus',
                // The server refuses public channels to those who may only create private ones.
                run: () => create(canCreatePublic ? 'O' : 'P', 'mobile.create_channel'),
            },
            {isOffered: true, text: text('mobile.more_dms.title'), icon: 'account-plus-outline', run: openConversation},
        ] as const;
        const offered = choices.filter(({isOffered}) => isOffered);
        const subtitle = category && `To the ${category.display_name} category`;
        showBottomSheetWithOptions({title: 'Add Channels', subtitle, options: offered}, index => offered[index]?.run());
    };

    const additions: Record<Addition, () => void> = {
        browse,
        private: () => create('P', 'mobile.create_channel.private'),
        conversation: openConversation,
        choice: choose,
    };
    additions[addition]();
}
