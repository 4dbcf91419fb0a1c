import type {ReactionRecord} from '@/model/posts/types';
import {type ById, groupBy} from '@/utils/records';

/** The number of different emoji that a post can have. */
export const MAX_ALLOWED_REACTIONS = 40;

/** The name of the group with all reactions of a post. */
export const ALL_EMOJIS = 'all_emojis';

type Reactions = ById<ReactionRecord> | null;

export interface ReactionGroup {
    name: string;
    count: number;
    reactions: ReactionRecord[];
}

/** Groups reactions by emoji, in the order of first use. */
export const getReactionsByName = (reactions?: Reactions): Map<string, ReactionRecord[]> =>
    groupBy(Object.values(reactions ?? {}), ({emoji_name}) => emoji_name);

/** Compares two groups: the one with more reactions comes first. */
export const compareReactions = (a: ReactionGroup, b: ReactionGroup): number =>
    b.count - a.count || a.name.localeCompare(b.name);

/** Returns one group for each emoji, the most used first. */
export const sortReactionsByName = (reactionsByName: Map<string, ReactionRecord[]>): ReactionGroup[] =>
    Array.from(reactionsByName, ([name, reactions]) => ({name, count: reactions.length, reactions})).sort(
        compareReactions,
    );

/** All reactions, those with the most used emoji first. */
export const sortReactions = (reactionsByName: Map<string, ReactionRecord[]>): ReactionRecord[] =>
    sortReactionsByName(reactionsByName).flatMap(({reactions}) => reactions);

/** The group of all reactions, followed by one group per emoji. */
export function getSortedReactionsForHeader(reactionsByName: Map<string, ReactionRecord[]>): ReactionGroup[] {
    const reactions = sortReactions(reactionsByName);
    return [{name: ALL_EMOJIS, count: reactions.length, reactions}, ...sortReactionsByName(reactionsByName)];
}

export const getUniqueUserIds = (reactions?: Reactions): string[] => [
    ...new Set(Object.values(reactions ?? {}).map(({user_id}) => user_id)),
];
