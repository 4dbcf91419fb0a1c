import {letTypeAhead} from '@platform/typed_ahead';
import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {closeMainSidebar} from '@/model/events';
import {showModal} from '@/navigation/helpers';
import {showBottomSheetWithOptions} from '@/navigation/open/bottom_sheet';
import type {ScreenId, ScreenProps} from '@/navigation/screens';
import type {AddAction, ChannelSection} from './sidebar_sections';

/** Closes the drawer and opens a modal with a close button. */
function openModal<N extends ScreenId>(name: N, id: MessageId, closeButton: string, passProps = {} as ScreenProps[N]) {
    closeMainSidebar();
    letTypeAhead();
    showModal(name, {id}, passProps, {topBar: {leftButtons: [{id: closeButton, icon: 'close'}]}});
}

interface Permissions {
    canJoinPublic: boolean;
    canCreatePublic: boolean;
    canCreatePrivate: boolean;
}

/**
 * Runs the action of the plus button in the header of a section: opens the screen to browse or create channels or to
 * start a conversation, or a menu with these. New and joined channels go to the `category`, conversations do not.
 */
export function addChannels(
    addAction: AddAction,
    category: ChannelSection['category'],
    {canJoinPublic, canCreatePublic, canCreatePrivate}: Permissions,
    text: FormatText,
): void {
    const categoryId = category?.id;
    const goToMoreChannels = () =>
        openModal('MoreChannels', 'more_channels.title', 'close-more-channels', {categoryId});
    const goToCreatePrivateChannel = () =>
        openModal('CreateChannel', 'mobile.create_channel.private', 'close-new-channel', {
            channelType: 'P',
            categoryId,
        });
    const goToCreateChannel = () =>
        openModal('CreateChannel', 'mobile.create_channel', 'close-new-channel', {
            // The server refuses public channels to those who may only create private ones.
            channelType: canCreatePublic ? 'O' : 'P',
            categoryId,
        });
    const goToDirectMessages = () => openModal('MoreDirectMessages', 'mobile.more_dms.title', 'close-dms');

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

    const actions: Record<AddAction, () => void> = {
        browse: goToMoreChannels,
        private: goToCreatePrivateChannel,
        conversation: goToDirectMessages,
        choice: showCreateChannelOptions,
    };
    actions[addAction]();
}
