import {Chat} from '../chat/chat';
import {DEFAULT_CONFIG} from '../chat/config';
import {randomId} from '../chat/ids';
import {createDefaultRoles} from '../chat/rules/permissions';

/** Returns a random number generator that gives the same numbers at every start. */
export function createSeededRandom(seed: number): () => number {
    let state = seed;
    return () => {
        state = (state + 0x6d2b79f5) | 0;
        let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
        mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
        return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
    };
}

export interface SampleOptions {
    clock?: () => number;
    /** The URL at which users open the server. */
    siteUrl: string;
    /** The URL at which browsers on this machine open it. */
    localUrl?: string;
}

export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** Sets the clock to a time before the present. Each call has to name a later time than the one before. */
export type SetClock = (millisecondsAgo: number) => void;

/**
 * Creates a chat with a history. `fill` calls the same functions as the routes do, with the clock set back. So unread
 * counts and system messages are created in the same way as on a running server.
 */
export function createChatWithHistory(
    {clock = Date.now, siteUrl}: SampleOptions,
    fill: (chat: Chat, setClock: SetClock, present: number) => void,
): Chat {
    const present = clock();
    let fixedTime: number | undefined = 0;
    const random = createSeededRandom(1);
    const chat = new Chat(
        () => fixedTime ?? clock(),
        () => (fixedTime === undefined ? randomId() : randomId(random)),
    );
    chat.db.config = {...DEFAULT_CONFIG, SiteURL: siteUrl, WebPushPublicKey: chat.push.publicKey};
    for (const role of createDefaultRoles(chat)) {
        chat.db.roles.set(role.name, role);
    }
    const goTo: SetClock = ago => {
        fixedTime = present - ago;
    };
    fill(chat, goTo, present);
    fixedTime = undefined;
    return chat;
}
