import {Posts} from '@/model/posts/constants';
import {findPosts, isPostOwner} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {createTableSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import type {Lookup} from '@/utils/table';
import {getAllPosts} from './posts';

/** Those of a list of found posts that there is something to read of. Each list has a selector of its own. */
export const makePreparePostIdsForSearchPosts = (): ((state: GlobalState, postIds: string[]) => string[]) =>
    createTableSelector(
        [getAllPosts, (_state: GlobalState, postIds: string[]) => postIds, getCurrentUserId],
        (posts: Lookup<PostRecord>, postIds, userId) =>
            findPosts(posts, postIds)
                .filter(post => post.state !== Posts.POST_DELETED || !isPostOwner(userId, post))
                .map(byId),
    );

/** What the last search found, without archived channels where the server hides them. */
export function makeGetSearchResults(): (state: GlobalState) => string[] {
    const prepare = makePreparePostIdsForSearchPosts();
    const getOpen = createTableSelector(
        [getAllPosts, (_state: GlobalState, postIds: string[]) => postIds, getAllChannels],
        (posts: Lookup<PostRecord>, postIds, channels) =>
            findPosts(posts, postIds)
                .filter(post => !channels[post.channel_id]?.delete_at)
                .map(byId),
    );
    return state => {
        const found = prepare(state, state.entities.search.results);
        return canViewArchivedChannels(state) ? found : getOpen(state, found);
    };
}
