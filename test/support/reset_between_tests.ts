import {afterEach, beforeEach} from 'vitest';
import type {ChatServer} from '../../server/chat/server';

/** Restores the server's data before a test is retried, and ends the failures that a test has asked for. */
export function resetBetweenTests({chat, controls}: ChatServer): void {
    let first = {id: '', content: chat.db};
    beforeEach(({task: {id}}) => {
        if (id === first.id) {
            Object.assign(chat.db, structuredClone(first.content));
        } else {
            first = {id, content: structuredClone(chat.db)};
        }
    });
    afterEach(() => controls?.clearFaults());
}
