import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

interface TypingPlace {
    channelId: string;
    /** The root post of a thread. Empty for the channel itself. */
    postId?: string;
}

/** Creates a selector for the names of the users who are typing in a channel or thread. */
export const makeGetUsersTypingByChannelAndPost = () =>
    createIdsSelector(
        (state: GlobalState, {channelId, postId = ''}: TypingPlace) =>
            Object.keys(state.entities.typing[channelId + postId] ?? {}).map(id => getDisplayName(state, id)),
        names => names,
    );

const getUsersTypingInPlace = makeGetUsersTypingByChannelAndPost();

/** The names of the users who are typing in the open thread or, without one, in the current channel. */
export const getUsersTyping = (state: GlobalState): string[] =>
    getUsersTypingInPlace(state, {
        channelId: getCurrentChannelId(state),
        postId: state.entities.posts.selectedPostId,
    });
