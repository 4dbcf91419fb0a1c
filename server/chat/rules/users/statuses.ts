import {General} from '@/model/general';
import type {UserStatusRecord} from '@/model/users/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {canSeeUser} from './find_users';

export const getStatus = (chat: Chat, userId: string): UserStatusRecord =>
    chat.db.statuses.get(userId) ?? {user_id: userId, status: General.OFFLINE, manual: false, last_activity_at: 0};

/** Returns the statuses of those users whom the viewer may see. */
export const getVisibleStatuses = (chat: Chat, viewer: UserRow, userIds: Iterable<string>): UserStatusRecord[] => {
    const canSee = canSeeUser(chat, viewer);
    return [...new Set(userIds)].flatMap(id => {
        const user = chat.db.users.get(id);
        return user && canSee(user) ? [getStatus(chat, id)] : [];
    });
};

function saveStatus(chat: Chat, userId: string, status: string, manual: boolean): void {
    const {db, hub} = chat;
    const previous = db.statuses.get(userId)?.status;
    const isManual = manual && status !== General.ONLINE;
    db.statuses.set(userId, {user_id: userId, status, manual: isManual, last_activity_at: chat.clock()});
    if (previous !== status) {
        hub.publish('status_change', {user_id: userId, status}, {seen_user_id: userId});
    }
}

/** Sets the status that a user has chosen. Connections don't change it any more, until the user chooses "online". */
export const setStatus = (chat: Chat, userId: string, status: string) =>
    saveStatus(chat, userId, status, status !== General.ONLINE);

/** Sets the status to online or offline, as connections open and close. A status that the user has chosen stays. */
export function setPresence(chat: Chat, userId: string, isPresent: boolean): void {
    if (!chat.db.statuses.get(userId)?.manual) {
        saveStatus(chat, userId, isPresent ? General.ONLINE : General.OFFLINE, false);
    }
}
