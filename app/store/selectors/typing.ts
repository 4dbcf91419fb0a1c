import {displayUsername} from '@/model/users/users';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

interface TypingPlace {
    channelId: string;
    /** The root post of a thread. Empty for the channel itself. */
    postId?: string;
}

/** Creates a selector for the names of the users who are typing in a channel or thread. */
export const makeGetUsersTypingByChannelAndPost = () =>
    createIdsSelector(
        [
            ({entities}: GlobalState, {channelId, postId = ''}: TypingPlace) => entities.typing[channelId + postId],
            getUsers,
            getTeammateNameDisplaySetting,
        ],
        (typing = {}, users, format) => Object.keys(typing).map(id => displayUsername(users.get(id), format)),
    );
