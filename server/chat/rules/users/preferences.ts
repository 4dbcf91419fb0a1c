/*
 * Stores preferences in one map per user, keyed by category and name together. Writers change the
 * map first and then publish the affected records as a JSON string to that user alone.
 */
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {Chat} from '../../chat';
import {getInnerMap} from '../../db';

const keyOf = ({category, name}: Pick<PreferenceRecord, 'category' | 'name'>) => `${category}--${name}`;

/**
 * Undefined if nothing is stored, so callers choose their own default.
 */
export const getPreference = (chat: Chat, userId: string, category: string, name: string): string | undefined =>
    chat.db.preferences.get(userId)?.get(keyOf({category, name}))?.value;

/** Adds or replaces preferences, and sends them to the user's devices. */
export function savePreferences(
    chat: Chat,
    userId: string,
    preferences: ReadonlyArray<Omit<PreferenceRecord, 'user_id'>>,
): void {
    // Builds new records, so that `user_id` comes from the argument and extra fields are dropped.
    const saved = preferences.map(({category, name, value}) => ({user_id: userId, category, name, value}));
    const stored = getInnerMap(chat.db.preferences, userId);
    for (const preference of saved) {
        stored.set(keyOf(preference), preference);
    }
    chat.hub.publish('preferences_changed', {preferences: JSON.stringify(saved)}, {user_id: userId});
}

/** Deletes preferences, and tells the user's devices. */
export function deletePreferences(
    chat: Chat,
    userId: string,
    preferences: ReadonlyArray<Pick<PreferenceRecord, 'category' | 'name'>>,
): void {
    const stored = getInnerMap(chat.db.preferences, userId);
    // Collects the stored records before deleting them, because the event carries their values
    // too. Preferences that aren't stored are skipped; if none is, the event has an empty list.
    const deleted = preferences.flatMap(preference => stored.get(keyOf(preference)) ?? []);
    for (const preference of deleted) {
        stored.delete(keyOf(preference));
    }
    chat.hub.publish('preferences_deleted', {preferences: JSON.stringify(deleted)}, {user_id: userId});
}
