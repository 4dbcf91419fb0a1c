import {Posts} from '@/model/posts/constants';
import {findPosts, isPostOwner} from '@/model/posts/posts';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {getAllPosts} from './posts';

/** Creates a selector that drops the ids of posts that are not stored, and of the user's own deleted posts. */
export const makePreparePostIdsForSearchPosts = (): ((state: GlobalState, postIds: string[]) => string[]) =>
    createIdsSelector(
        [getAllPosts, (_state: GlobalState, postIds: string[]) => postIds, getCurrentUserId],
        (posts, postIds, userId) =>
            findPosts(posts, postIds)
                .filter(post => post.state !== Posts.POST_DELETED || !isPostOwner(userId, post))
                .map(byId),
    );

/**
 * Creates a selector that does the same with the results of the last search. Also drops posts in archived channels if
 * the server hides those.
 */
export function makeGetShownSearchResults(): (state: GlobalState) => string[] {
    const prepare = makePreparePostIdsForSearchPosts();
    const getOpen = createIdsSelector(
        [getAllPosts, (_state: GlobalState, postIds: string[]) => postIds, getAllChannels],
        (posts, postIds, channels) =>
            findPosts(posts, postIds)
                .filter(post => !channels[post.channel_id]?.delete_at)
                .map(byId),
    );
    return state => {
        const found = prepare(state, state.entities.search.results);
        return canViewArchivedChannels(state) ? found : getOpen(state, found);
    };
}
