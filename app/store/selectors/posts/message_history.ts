import type {MessageType} from '@/model/posts/types';
import type {GlobalState} from '@/store/state';

/** What the user wrote before, at the place in the history that the composer has gone back to. */
export const makeGetMessageInHistoryItem =
    (type: MessageType) =>
    (state: GlobalState): string => {
        const {messages = [], index} = state.entities.posts.messagesHistory;
        return messages[index?.[type] ?? -1] ?? '';
    };
