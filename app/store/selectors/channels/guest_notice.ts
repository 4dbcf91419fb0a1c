/*
 * Chooses the notice about guests for the open channel. A direct channel is judged by the
 * teammate's user record, any other by the guest count in the channel's stats.
 */
import type {MessageId} from '@/i18n/messages';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import {isGuestUser} from '@/model/roles/roles';
import {getCurrentUserId} from '@/store/selectors/current';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {getCurrentChannel, getCurrentChannelStats} from './channels';

/** The id of the text that says that the current channel has guests. Undefined if none are known. */
export function getGuestNoticeId(state: GlobalState): MessageId | undefined {
    const channel = getCurrentChannel(state);
    if (!channel) {
        return undefined;
    }
    if (isDirectChannel(channel)) {
        // The channel name holds both user ids, so the current user's id is needed to pick out the
        // other one.
        const teammate = getUser(state, getUserIdFromChannelName(getCurrentUserId(state), channel.name));
        return isGuestUser(teammate) ? 'channel.isGuest' : undefined;
    }
    // Stats that are not stored and a count of 0 end alike, without a notice.
    if (!getCurrentChannelStats(state)?.guest_count) {
        return undefined;
    }
    return isGroupChannel(channel) ? 'channel.hasGuests' : 'channel.channelHasGuests';
}
