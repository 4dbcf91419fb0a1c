/*
 * Holds reactions apart from their posts, keyed by user and emoji within each post. Single
 * reactions are added or dropped by key, whereas a full list replaces what was stored. Lists that
 * come with posts are used only if the copy isn't deleted or older than the post known before the
 * action.
 */
import type {PostRecord, ReactionRecord, StoredPost} from '@/model/posts/types';
import {type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {drop, put, putAll, sameContent} from '@/utils/records';
import {slice} from '../../slice';
import {onReceivedPosts} from './handlers';

type Reactions = ImmutableMap<Record<string, ReactionRecord>>;

const keyOf = (reaction: ReactionRecord): string => `${reaction.user_id}-${reaction.emoji_name}`;

/**
 * Starts from an empty record, so a stored reaction that is missing from the list disappears.
 * Received posts therefore append newer stored ones: for a copy updated at 100, a reaction created
 * at 120 survives.
 */
const replace = (reactions: Reactions, postId: string, list: ReactionRecord[]): Reactions => {
    const next = putAll({}, list, keyOf);
    return sameContent(reactions.get(postId), next) ? reactions : reactions.set(postId, next);
};

/** Stored reactions that are newer than a copy of their post. */
const newerThan = (reactions: Reactions, {id, update_at}: PostRecord): ReactionRecord[] =>
    Object.values(reactions.get(id) ?? {}).filter(({create_at = 0}) => create_at > update_at);

const removeReactions = (reactions: Reactions, {data}: {data: {id: string}}): Reactions => reactions.delete(data.id);

/** The reactions of each post. `previous` is the table of posts before the action. */
export const reactions = slice<Reactions, [previous: ImmutableMap<StoredPost>]>(immutableMap(), {
    RECEIVED_REACTIONS: (state, {postId, data}) => replace(state, postId, data),
    RECEIVED_REACTION: (state, {data}) => state.update(data.post_id, {}, stored => put(stored, keyOf(data), data)),
    // For a stored post, `handlePosts` also raises `update_at`, from 100 to 152 if the reaction
    // dates from 150, so a copy from 151 can't restore it.
    REACTION_DELETED: (state, {data}) => state.update(data.post_id, {}, stored => drop(stored, keyOf(data))),
    ...onReceivedPosts((state, posts, previous: ImmutableMap<StoredPost>) =>
        posts.reduce(
            (next, post) =>
                post.metadata?.reactions &&
                !(post.delete_at > 0) &&
                !((previous.get(post.id)?.update_at ?? 0) > post.update_at)
                    ? replace(next, post.id, [...post.metadata.reactions, ...newerThan(next, post)])
                    : next,
            state,
        ),
    ),
    POST_DELETED: removeReactions,
    POST_REMOVED: removeReactions,
});
