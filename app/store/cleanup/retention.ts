import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import type {GeneralState} from '@/store/state';
import type {SetsById} from '@/utils/sets';

const sameDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

function daysBefore(now: Date, days: number): number {
    const then = new Date(now);
    return then.setDate(now.getDate() - days);
}

/** Up to when each channel's posts must go; a channel's own policy counts more than its team's. */
function channelCutoffs({teams = [], channels = []}: DataRetentionPolicies, channelsInTeam: SetsById, now: Date) {
    const cutoffs = new Map<string, number>();
    for (const {team_id, post_duration} of teams) {
        for (const id of channelsInTeam[team_id] ?? []) {
            cutoffs.set(id, daysBefore(now, post_duration));
        }
    }
    for (const {channel_id, post_duration} of channels) {
        cutoffs.set(channel_id, daysBefore(now, post_duration));
    }
    return cutoffs;
}

type Retention = GeneralState['dataRetention'];

/** Applies the server's retention policies, once a day: which posts have to go, and what is remembered of it. */
export function applyRetention(
    retention: Retention,
    channelsInTeam: SetsById,
    now = new Date(),
): {isExpired: (post: PostRecord) => boolean; dataRetention: Retention} {
    const {policies, lastCleanUpAt} = retention;
    if (!policies || (lastCleanUpAt && sameDay(new Date(lastCleanUpAt), now))) {
        return {isExpired: () => false, dataRetention: retention};
    }
    const cutoffs = channelCutoffs(policies, channelsInTeam, now);
    const everywhere = policies.global?.message_deletion_enabled ? policies.global.message_retention_cutoff : 0;
    return {
        isExpired: post => post.create_at < (cutoffs.get(post.channel_id) ?? everywhere),
        dataRetention: cutoffs.size || everywhere ? {...retention, lastCleanUpAt: now.getTime()} : retention,
    };
}
