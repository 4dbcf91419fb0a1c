import type {MessageType} from '@/model/posts/types';
import type {GlobalState} from '@/store/state';

/**
 * Creates a selector for the message at a composer's position in the history of sent messages. Empty while the user
 * writes a new one.
 */
export const makeGetMessageInHistoryItem =
    (type: MessageType) =>
    (state: GlobalState): string => {
        const {messages = [], index} = state.entities.posts.messagesHistory;
        return messages[index?.[type] ?? -1] ?? '';
    };
