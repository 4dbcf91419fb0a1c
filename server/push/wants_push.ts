import type {ChannelNotifyProps} from '@/model/channels/types';
import {General} from '@/model/general';
import type {UserNotifyProps} from '@/model/users/types';

export interface Occasion {
    /** The user's settings. Those for the channel override them. */
    user: UserNotifyProps;
    channel: ChannelNotifyProps;
    status: string;
    /** Also true for every direct message. */
    isMentioned: boolean;
    /** Whether the post is a reply in a thread that the user follows with collapsed threads. */
    isInFollowedThread: boolean;
}

/** The statuses in which users get notifications, by their setting "push_status". */
const NOTIFIED_STATUSES: Record<string, string[]> = {
    online: [General.ONLINE, General.AWAY, General.OFFLINE],
    away: [General.AWAY, General.OFFLINE],
    offline: [General.OFFLINE],
};

const resolveSetting = (own: string | undefined, general: string | undefined, fallback: string): string =>
    own && own !== 'default' ? own : general || fallback;

/** Whether a user's settings ask for a push notification of a post. In a muted channel, not even mentions do. */
export function wantsPush({user, channel, status, isMentioned, isInFollowedThread}: Occasion): boolean {
    const isMuted = channel.mark_unread === General.MENTION;
    if (isMuted || !NOTIFIED_STATUSES[user.push_status ?? 'away']?.includes(status)) {
        return false;
    }
    const wanted = resolveSetting(channel.push, user.push, 'mention');
    const wantedOfThreads = resolveSetting(channel.push_threads, user.push_threads, 'all');
    return (
        wanted === 'all' || (wanted === 'mention' && (isMentioned || (isInFollowedThread && wantedOfThreads === 'all')))
    );
}
