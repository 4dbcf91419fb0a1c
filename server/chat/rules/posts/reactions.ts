import type {PostRecord, ReactionRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {assertCount, MAX_EMOJIS_PER_POST} from '../../limits';

/** Saves the reactions, and marks the post as changed, so that clients that were offline load it again. */
function saveReactions(chat: Chat, post: PostRecord, reactions: ReactionRecord[]): void {
    chat.db.reactions.set(post.id, reactions);
    post.update_at = chat.now();
}

const publish = (chat: Chat, event: string, reaction: ReactionRecord, channel_id: string): void =>
    chat.hub.publish(event, {reaction: JSON.stringify(reaction)}, {channel_id});

/**
 * Adds a reaction and notifies the clients. Returns the earlier one if the user has already reacted with that emoji.
 * Throws if the post has too many different ones.
 */
export function addReaction(chat: Chat, user: UserRow, post: PostRecord, emojiName: string): ReactionRecord {
    const reactions = chat.db.reactions.get(post.id) ?? [];
    const earlier = reactions.find(({user_id, emoji_name}) => user_id === user.id && emoji_name === emojiName);
    if (earlier) {
        return earlier;
    }
    const emojiNames = new Set([...reactions.map(reaction => reaction.emoji_name), emojiName]);
    assertCount('different reactions', emojiNames.size, MAX_EMOJIS_PER_POST);
    const reaction = {user_id: user.id, post_id: post.id, emoji_name: emojiName, create_at: chat.now()};
    saveReactions(chat, post, [...reactions, reaction]);
    publish(chat, 'reaction_added', reaction, post.channel_id);
    return reaction;
}

/** Removes a reaction, which has to be the stored object, and notifies the clients. */
export function removeReaction(chat: Chat, post: PostRecord, reaction: ReactionRecord): void {
    const others = (chat.db.reactions.get(post.id) ?? []).filter(other => other !== reaction);
    saveReactions(chat, post, others);
    publish(chat, 'reaction_removed', reaction, post.channel_id);
}
