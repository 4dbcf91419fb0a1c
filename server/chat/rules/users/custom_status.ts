/*
 * Keeps a user's current custom status as JSON in the user's `props`, and the recently used ones
 * as a JSON list in a preference. Each change goes through `updateUser` or `savePreferences`,
 * which also publish it.
 */
import type {UserCustomStatus} from '@/model/users/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {getPreference, savePreferences} from './preferences';
import {updateUser} from './users';

const RECENT = {category: 'custom_status', name: 'recent_custom_statuses'};
const RECENT_LIMIT = 5;

const getRecentStatuses = (chat: Chat, user: UserRow): UserCustomStatus[] =>
    JSON.parse(getPreference(chat, user.id, RECENT.category, RECENT.name) ?? '[]');

function saveRecentStatuses(chat: Chat, user: UserRow, statuses: UserCustomStatus[]): void {
    savePreferences(chat, user.id, [{...RECENT, value: JSON.stringify(statuses)}]);
}

/** Sets the status, and puts it first in the user's list of the last five statuses, which has each text once. */
export function setCustomStatus(chat: Chat, user: UserRow, status: UserCustomStatus): void {
    // `updateUser` replaces `props` as a whole, so the other entries have to be copied.
    updateUser(chat, user, {props: {...user.props, customStatus: JSON.stringify(status)}});
    const others = getRecentStatuses(chat, user).filter(({text}) => text !== status.text);
    // With a, b, c, d, e stored, setting c gives c, a, b, d, e, and setting f drops e.
    saveRecentStatuses(chat, user, [status, ...others].slice(0, RECENT_LIMIT));
}

export function unsetCustomStatus(chat: Chat, user: UserRow): void {
    // The recent list stays as it is, so the status can be chosen again.
    updateUser(chat, user, {props: {...user.props, customStatus: ''}});
}

export function removeRecentCustomStatus(chat: Chat, user: UserRow, text: string): void {
    saveRecentStatuses(
        chat,
        user,
        getRecentStatuses(chat, user).filter(status => status.text !== text),
    );
}
