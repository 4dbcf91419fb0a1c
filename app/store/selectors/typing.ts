import type {DraftTarget} from '@/model/drafts';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/** The names of the users who are typing in a channel or thread. */
export const getUsersTyping = (state: GlobalState, {channelId, rootId = ''}: DraftTarget): string[] =>
    Object.keys(state.entities.typing[channelId + rootId] ?? {}).map(id => getDisplayName(state, id));
