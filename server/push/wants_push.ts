import type {ChannelNotifyProps} from '@/model/channels/types';
import {General} from '@/model/general';
import type {UserNotifyProps} from '@/model/users/types';

export interface Occasion {
    /** The user's own settings, and those for the channel, which hold over them. */
    user: UserNotifyProps;
    channel: ChannelNotifyProps;
    status: string;
    isMentioned: boolean;
    /** Answers a thread that the user follows apart from its channel. */
    isInFollowedThread: boolean;
}

/** With each setting of "push_status", the statuses in which the user wants to be reached. */
const REACHED: Record<string, string[]> = {
    online: [General.ONLINE, General.AWAY, General.OFFLINE],
    away: [General.AWAY, General.OFFLINE],
    offline: [General.OFFLINE],
};

const chosen = (own: string | undefined, general: string | undefined, fallback: string): string =>
    own && own !== 'default' ? own : general || fallback;

export function wantsPush({user, channel, status, isMentioned, isInFollowedThread}: Occasion): boolean {
    const isMuted = channel.mark_unread === General.MENTION;
    if (isMuted || !REACHED[user.push_status ?? 'away']?.includes(status)) {
        return false;
    }
    const wanted = chosen(channel.push, user.push, 'mention');
    const wantedOfThreads = chosen(channel.push_threads, user.push_threads, 'all');
    return (
        wanted === 'all' || (wanted === 'mention' && (isMentioned || (isInFollowedThread && wantedOfThreads === 'all')))
    );
}
