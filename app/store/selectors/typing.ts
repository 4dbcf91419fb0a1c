import type {DraftTarget} from '@/model/drafts';
import {displayUsername} from '@/model/users/users';
import {getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

/** The names of those who write in a channel or thread right now. */
export const getUsersTyping = (state: GlobalState, {channelId, rootId = ''}: DraftTarget): string[] =>
    Object.keys(state.entities.typing[channelId + rootId] ?? {}).map(id =>
        displayUsername(getUsers(state).get(id), getTeammateNameDisplaySetting(state)),
    );
