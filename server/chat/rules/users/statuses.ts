import {General} from '@/model/general';
import type {UserStatusRecord} from '@/model/users/types';
import type {Chat} from '../../chat';

export const getStatus = (chat: Chat, userId: string): UserStatusRecord =>
    chat.db.statuses.get(userId) ?? {user_id: userId, status: General.OFFLINE, manual: false, last_activity_at: 0};

function store(chat: Chat, userId: string, status: string, manual: boolean): void {
    const {db, hub} = chat;
    const earlier = db.statuses.get(userId)?.status;
    const holds = manual && status !== General.ONLINE;
    db.statuses.set(userId, {user_id: userId, status, manual: holds, last_activity_at: chat.clock()});
    if (earlier !== status) {
        hub.publish('status_change', {user_id: userId, status}, {});
    }
}

/** What a user chooses stays while the user comes and goes; "online" leaves it to the connections again. */
export const setStatus = (chat: Chat, userId: string, status: string) =>
    store(chat, userId, status, status !== General.ONLINE);

/** The user's first connection opened, or the last one closed. */
export function setPresence(chat: Chat, userId: string, isPresent: boolean): void {
    if (!chat.db.statuses.get(userId)?.manual) {
        store(chat, userId, isPresent ? General.ONLINE : General.OFFLINE, false);
    }
}
