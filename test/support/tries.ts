import {afterEach, beforeEach} from 'vitest';
import type {ChatServer} from '../../server/chat/server';

/** A test that is tried again finds the server as it was the first time, and none meets what another left undone. */
export function keepTriesApart({chat, controls}: ChatServer): void {
    let first = {id: '', content: chat.db};
    beforeEach(({task: {id}}) => {
        if (id === first.id) {
            Object.assign(chat.db, structuredClone(first.content));
        } else {
            first = {id, content: structuredClone(chat.db)};
        }
    });
    afterEach(() => controls?.undisturb());
}
