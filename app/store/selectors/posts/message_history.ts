import type {MessageType} from '@/model/posts/types';
import type {GlobalState} from '@/store/state';

/** The message at the current position in the history, or an empty text while the user writes a new one. */
export const makeGetMessageInHistoryItem =
    (type: MessageType) =>
    (state: GlobalState): string => {
        const {messages = [], index} = state.entities.posts.messagesHistory;
        return messages[index?.[type] ?? -1] ?? '';
    };
