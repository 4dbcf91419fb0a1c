import type {Chat} from '../chat';
import {type EmojiRow, type StoredFile, type UserRow, withoutStored} from '../db';
import {ApiError, invalidParam} from '../errors';
import {assertFileSize} from './files';

export const findEmoji = ({db}: Chat, name: string): EmojiRow | undefined =>
    [...db.emojis.values()].find(emoji => emoji.name === name);

/** Stores a custom emoji, and sends it to all clients. Throws if the name is invalid or taken, or the picture too large. */
export function addEmoji(chat: Chat, user: UserRow, name: string, stored: StoredFile): EmojiRow {
    if (!/^[a-z0-9_+-]{1,64}$/.test(name)) {
        throw invalidParam('name');
    }
    if (findEmoji(chat, name)) {
        throw new ApiError(400, 'api.emoji.create.duplicate.app_error', 'Another emoji with that name exists already.');
    }
    assertFileSize(chat, user, stored.content.byteLength);
    const now = chat.now();
    const emoji = {id: chat.newId(), name, creator_id: user.id, create_at: now, update_at: now, delete_at: 0, stored};
    chat.db.emojis.set(emoji.id, emoji);
    chat.hub.publish('emoji_added', {emoji: JSON.stringify(withoutStored(emoji))}, {});
    return emoji;
}

/** Deletes a custom emoji, without an event to clients. */
export function deleteEmoji({db}: Chat, emoji: EmojiRow): void {
    db.emojis.delete(emoji.id);
}
