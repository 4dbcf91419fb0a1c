import type {DraftTarget} from '@/model/drafts';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/** The names of those who write in a channel or thread right now. */
export const getUsersTyping = (state: GlobalState, {channelId, rootId = ''}: DraftTarget): string[] =>
    Object.keys(state.entities.typing[channelId + rootId] ?? {}).map(id => getDisplayName(state, id));
