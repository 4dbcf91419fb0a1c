/*
 * Defines the rows that lead to other screens: notification preference, pinned messages, members,
 * adding members and editing. They share one action row, which hands its label to the action as
 * the title of the next screen. Rows with a value read it from the store themselves, so the parent
 * doesn't have to pass counts or levels. Permission checks are left to whoever renders them.
 */
import {letTypeAhead} from '@platform/typed_ahead';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getChannelStats, getCurrentChannelStats, getMyChannelMember} from '@/store/selectors/channels/channels';
import {ChannelInfoActionRow} from './channel_info_action_row';

/* Rows that open another screen about the current channel. */

const PUSH_LEVELS: Partial<Record<string, MessageId>> = {
    default: 'channel_header.notificationPreference.default',
    all: 'channel_header.notificationPreference.all',
    mention: 'channel_header.notificationPreference.mention',
    none: 'channel_header.notificationPreference.none',
};

/** Shows which posts of the channel cause push notifications. Hidden if the user is not a member. */
export function NotificationPreferenceRow({channelId}: {channelId: string}) {
    const text = useText();
    const member = useSelector(state => getMyChannelMember(state, channelId));
    // A missing or empty level reads as "default". A level that isn't in the table gives
    // undefined, and the row appears without a value.
    const level = PUSH_LEVELS[member?.notify_props?.push || 'default'];
    return (
        member && (
            <ChannelInfoActionRow
                id="notification_preference"
                icon="cellphone"
                label="channel_header.notificationPreference"
                value={level && text(level)}
                rightArrow
                action={title => goToScreen('ChannelNotificationPreference', title, {channelId})}
            />
        )
    );
}

/**
 * Looks up its count by the given id and passes the same id on, so the number and the opened list
 * belong to one channel. The count is 0 until the stats are there. The hook inside the props is
 * fine, as it runs on each render.
 */
export const PinnedMessagesRow = ({channelId}: {channelId: string}) => (
    <ChannelInfoActionRow
        id="pinned_messages"
        icon="pin-outline"
        label="channel_header.pinnedPosts"
        value={useSelector(state => getChannelStats(state, channelId))?.pinnedpost_count ?? 0}
        rightArrow
        action={title => goToScreen('PinnedPosts', title, {currentChannelId: channelId})}
    />
);

/** Opens the list of members. Without `canManage`, the label says that they can only be viewed. */
export const ManageMembersRow = ({canManage}: {canManage: boolean}) => (
    <ChannelInfoActionRow
        id="manage_members"
        icon="account-multiple-outline"
        label={canManage ? 'channel_header.manageMembers' : 'channel_header.viewMembers'}
        value={useSelector(getCurrentChannelStats)?.member_count ?? 0}
        rightArrow
        action={title => goToScreen('ChannelMembers', title)}
    />
);

/**
 * Has no membership or permission check of its own, so the caller must leave it out where members
 * can't be added.
 */
export const AddMembersRow = () => (
    <ChannelInfoActionRow
        id="add_members"
        icon="account-plus-outline"
        label="channel_header.addMembers"
        rightArrow
        action={title => goToScreen('ChannelAddMembers', title)}
    />
);

/**
 * Takes no channel and passes none on. As above, the caller decides whether the user may edit.
 */
export const EditChannelRow = () => (
    <ChannelInfoActionRow
        id="edit_channel"
        icon="pencil-outline"
        label="mobile.channel_info.edit"
        rightArrow
        action={title => {
            // Has to come before the navigation and inside the press handler, so that it is
            // already in effect when the edit screen starts to open. The other rows here don't
            // need it.
            letTypeAhead();
            goToScreen('EditChannel', title);
        }}
    />
);
