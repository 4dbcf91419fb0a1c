import type {Chat} from '../../chat';
import type {SessionRow, UserRow} from '../../db';

const SESSION_LIFETIME_MS = 30 * 24 * 60 * 60 * 1000;

/** Creates a session for 30 days. `deviceId` is the address for push notifications. */
export function createSession(chat: Chat, user: UserRow, deviceId = ''): SessionRow {
    const now = chat.now();
    const session = {
        id: chat.newId(),
        token: chat.newId(),
        csrf: chat.newId(),
        user_id: user.id,
        create_at: now,
        expires_at: now + SESSION_LIFETIME_MS,
        last_activity_at: now,
        device_id: deviceId,
        notifiedIds: new Set<string>(),
        roles: user.roles,
        is_oauth: false,
    };
    chat.db.sessions.set(session.token, session);
    return session;
}

/** Returns the session with this token. Undefined if it has expired. */
export function findSession(chat: Chat, token: string | undefined): SessionRow | undefined {
    const session = token === undefined ? undefined : chat.db.sessions.get(token);
    return session && session.expires_at > chat.clock() ? session : undefined;
}

/** Deletes the session with this token, and closes its websocket connections. */
export function endSession(chat: Chat, token: string | undefined): void {
    const session = token === undefined ? undefined : chat.db.sessions.get(token);
    if (session) {
        chat.db.sessions.delete(session.token);
        chat.hub.endSession(session.id);
    }
}
