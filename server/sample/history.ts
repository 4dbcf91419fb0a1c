import {Chat} from '../chat/chat';
import {DEFAULT_CONFIG} from '../chat/config';
import {randomId} from '../chat/ids';
import {defaultRoles} from '../chat/rules/users/permissions';

/** Numbers that are the same at every start. */
export function seeded(seed: number): () => number {
    let state = seed;
    return () => {
        state = (state + 0x6d2b79f5) | 0;
        let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
        mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
        return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
    };
}

export interface Beginning {
    clock?: () => number;
    /** Where people open the server. */
    siteUrl: string;
}

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Sets the clock to a time before the present. A story can only go on, never back. */
export type GoTo = (millisecondsAgo: number) => void;

/**
 * A chat with a past. It is told through the same rules as what users do, with the clock standing at the time of the
 * story, so that counts, notices and read marks follow by themselves.
 */
export function chatWithPast(
    {clock = Date.now, siteUrl}: Beginning,
    tell: (chat: Chat, goTo: GoTo, present: number) => void,
): Chat {
    const present = clock();
    let past: number | undefined = 0;
    const random = seeded(1);
    const chat = new Chat(
        () => past ?? clock(),
        () => (past === undefined ? randomId() : randomId(random)),
    );
    chat.db.config = {...DEFAULT_CONFIG, SiteURL: siteUrl, WebPushPublicKey: chat.push.publicKey};
    for (const role of defaultRoles(chat)) {
        chat.db.roles.set(role.name, role);
    }
    const goTo: GoTo = ago => {
        past = present - ago;
    };
    tell(chat, goTo, present);
    past = undefined;
    return chat;
}
