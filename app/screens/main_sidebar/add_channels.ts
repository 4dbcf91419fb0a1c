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
    const goToMoreChannels = () => open('MoreChannels', 'more_channels.title', 'close-more-channels', {categoryId});
    const goToCreatePrivateChannel = () =>
        open('CreateChannel', 'mobile.create_channel.private', 'close-new-channel', {channelType: 'P', categoryId});
    const goToCreateChannel = () =>
        open('CreateChannel', 'mobile.create_channel', 'close-new-channel', {
            // The server refuses public channels to those who may only create private ones.
            channelType: canCreatePublic ? 'O' : 'P',
            categoryId,
        });
    const goToDirectMessages = () => open('MoreDirectMessages', 'mobile.more_dms.title', 'close-dms');

    const showCreateChannelOptions = () => {
        const choices = [
            {isOffered: canJoinPublic, text: text('more_channels.title'), icon: 'globe', run: goToMoreChannels},
            {
                isOffered: canCreatePublic || canCreatePrivate,
                text: text('mobile.create_channel'),
                icon: 'plus',
                run: goToCreateChannel,
            },
            {
                isOffered: true,
                text: text('mobile.more_dms.title'),
                icon: 'account-plus-outline',
                run: goToDirectMessages,
            },
        ] as const;
        const offered = choices.filter(({isOffered}) => isOffered);
        const subtitle = category && `To the ${category.display_name} category`;
        showBottomSheetWithOptions({title: 'Add Channels', subtitle, options: offered}, index => offered[index]?.run());
    };

    const additions: Record<Addition, () => void> = {
        browse: goToMoreChannels,
        private: goToCreatePrivateChannel,
        conversation: goToDirectMessages,
        choice: showCreateChannelOptions,
    };
    additions[addition]();
}
