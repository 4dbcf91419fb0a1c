import type {DraftTarget} from '@/model/drafts';
import {displayUsername} from '@/model/users/users';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/** The names of those who write in a channel or thread right now. */
export const getUsersTyping = (state: GlobalState, {channelId, rootId = ''}: DraftTarget): string[] =>
    Object.keys(state.entities.typing[channelId + rootId] ?? {}).map(id =>
        displayUsername(getUser(state, id), getTeammateNameDisplaySetting(state)),
    );
