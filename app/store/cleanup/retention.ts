import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import {createSelector} from '@/store/selectors/create_selector';
import type {GeneralState, GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';

/** Converts the retention policy of earlier versions of the app, which stored a single one for all posts. */
function upgradePolicies(
    general: GeneralState & {dataRetentionPolicy?: DataRetentionPolicies['global']},
): GeneralState {
    const {dataRetentionPolicy: global, ...rest} = general;
    return global ? {...rest, dataRetention: {...rest.dataRetention, policies: {global}}} : general;
}

function daysAgo(days: number): number {
    const date = new Date();
    return date.setDate(date.getDate() - days);
}

/** Returns, by channel id, the time before which posts have expired. A channel's policy overrides that of its team. */
function getCutoffByChannel(
    {teams = [], channels = []}: DataRetentionPolicies,
    channelsInTeam: SetsById,
): Map<string, number> {
    const cutoffs = new Map<string, number>();
    for (const {team_id, post_duration} of teams) {
        for (const id of channelsInTeam[team_id] ?? []) {
            cutoffs.set(id, daysAgo(post_duration));
        }
    }
    for (const {channel_id, post_duration} of channels) {
        cutoffs.set(channel_id, daysAgo(post_duration));
    }
    return cutoffs;
}

/**
 * Returns `isExpired`, which tells whether a post has expired by the server's retention policies, and the `general`
 * slice with the time of this clean-up. For the rest of the day, no post counts as expired.
 */
export const getPostExpiry = createSelector(
    [
        (state: GlobalState) => state.entities.general,
        (state: GlobalState) => state.entities.channels.channelsInTeam,
        () => new Date().toDateString(),
    ],
    (stored, channelsInTeam, today) => {
        const general = upgradePolicies(stored);
        const {policies, lastCleanUpAt} = general.dataRetention;
        if (!policies || (lastCleanUpAt && new Date(lastCleanUpAt).toDateString() === today)) {
            return {general, isExpired: () => false};
        }
        const cutoffs = getCutoffByChannel(policies, channelsInTeam);
        const globalCutoff = policies.global?.message_deletion_enabled ? policies.global.message_retention_cutoff : 0;
        const isApplied = cutoffs.size > 0 || globalCutoff > 0;
        return {
            general: isApplied
                ? {...general, dataRetention: {...general.dataRetention, lastCleanUpAt: Date.now()}}
                : general,
            isExpired: (post: PostRecord) => post.create_at < (cutoffs.get(post.channel_id) ?? globalCutoff),
        };
    },
);
