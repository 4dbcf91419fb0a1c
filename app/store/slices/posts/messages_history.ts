/*
 * Keeps the sent messages, oldest first, and one position per message type, where a position equal
 * to the message count lies past the newest message.
 */
import {Posts} from '@/model/posts/constants';
import type {MessagesHistory, MessageType} from '@/model/posts/types';
import {slice} from '../../slice';

/** Changes the position of one composer. */
const move =
    (step: (index: number, messageCount: number) => number) =>
    (history: MessagesHistory, {data: type}: {data: MessageType}): MessagesHistory => {
        const {messages = [], index = {post: -1, comment: -1}} = history;
        const next = step(index[type], messages.length);
        // The same object comes back when the position can't move, so the state keeps its
        // identity.
        return next === index[type] ? history : {...history, index: {...index, [type]: next}};
    };

/** The last 100 messages that the user has sent, and the position of each composer in them. */
export const messagesHistory = slice<MessagesHistory>(
    {},
    {
        ADD_MESSAGE_INTO_HISTORY: ({messages = []}, {data}) => {
            const kept = [...messages, data].slice(-Posts.MAX_PREV_MSGS);
            // Both positions restart past the end. With three messages they are 3, and moving back
            // gives 2, 1, 0 and then stays at 0.
            return {messages: kept, index: {post: kept.length, comment: kept.length}};
        },
        RESET_HISTORY_INDEX: move((_index, count) => count),
        MOVE_HISTORY_INDEX_BACK: move(index => (index > 0 ? index - 1 : index)),
        MOVE_HISTORY_INDEX_FORWARD: move((index, count) => (index < count ? index + 1 : index)),
    },
);
