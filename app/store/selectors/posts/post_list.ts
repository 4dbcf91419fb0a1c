import {Posts} from '@/model/posts/constants';
import {addSeparators, combineUserActivity, getPostIdsForCombinedUserActivityPost} from '@/model/posts/list_items';
import {findPosts} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {combineUserActivitySystemPost} from '@/model/posts/user_activity';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import type {GlobalState} from '@/store/state';
import {shouldShowJoinLeavePosts} from './join_leave';
import {getAllPosts} from './posts';

/** `indicateNewMessages` adds a line above the first post of another user after `lastViewedAt`. */
type SelectItems = (
    state: GlobalState,
    postIds: string[],
    lastViewedAt?: number,
    indicateNewMessages?: boolean,
) => string[];

/**
 * Creates a selector that drops hidden posts, and adds the lines for dates and new messages. It returns no items until
 * the signed-in user is loaded.
 */
export const makeFilterPostsAndAddSeparators = (): SelectItems =>
    createIdsSelector(
        [
            createIdsSelector([getAllPosts, (_state: GlobalState, postIds: string[]) => postIds], findPosts),
            (_state: GlobalState, _postIds: string[], lastViewedAt = 0, indicateNewMessages = false) =>
                indicateNewMessages ? lastViewedAt : 0,
            (state: GlobalState) => (getCurrentUser(state) ? getCurrentUserId(state) : undefined),
            (state: GlobalState) => getCurrentUser(state)?.username ?? '',
            shouldShowJoinLeavePosts,
            (state: GlobalState) => state.entities.posts.selectedPostId !== '',
            getCurrentUserTimezone,
        ],
        (posts, lastViewedAt, userId, username, showJoinLeave, showAddPrompts, timezone) =>
            userId === undefined
                ? []
                : addSeparators(posts, {
                      userId,
                      username,
                      showJoinLeave,
                      showAddPrompts,
                      lastViewedAt,
                      timezone,
                  }),
    );

/**
 * Creates a selector that replaces user-activity posts, such as "Ada joined the channel", by combined items.
 * Consecutive ones share an item.
 */
export const makeCombineUserActivityPosts = (): ((state: GlobalState, items: string[]) => string[]) =>
    createIdsSelector([getAllPosts, (_state: GlobalState, items: string[]) => items], (posts, items) =>
        combineUserActivity(items, id => posts.get(id)?.type),
    );

/** Creates a selector for the items of a post list, the newest first. It runs the two steps above. */
export function makePreparePostIdsForPostList(): SelectItems {
    const filter = makeFilterPostsAndAddSeparators();
    const combine = makeCombineUserActivityPosts();
    return (state, postIds, lastViewedAt, indicateNewMessages) =>
        combine(state, filter(state, postIds, lastViewedAt, indicateNewMessages));
}

/** Creates a selector that builds one post from those that a list item combines. */
export const makeGenerateCombinedPost = (): ((state: GlobalState, combinedId: string) => PostRecord | undefined) =>
    createSelector(
        [
            createIdsSelector(
                [getAllPosts, (_state: GlobalState, combinedId: string) => combinedId],
                (posts, combinedId) => findPosts(posts, getPostIdsForCombinedUserActivityPost(combinedId)),
            ),
            (_state: GlobalState, combinedId: string) => combinedId,
        ],
        (posts, combinedId): PostRecord | undefined => {
            const [newest, oldest] = [posts.at(0), posts.at(-1)];
            if (!newest || !oldest) {
                return undefined;
            }
            const messages = posts.map(post => post.message);
            return {
                id: combinedId,
                root_id: '',
                channel_id: newest.channel_id,
                create_at: oldest.create_at,
                update_at: 0,
                edit_at: 0,
                delete_at: 0,
                message: messages.join('\n'),
                props: {messages, user_activity: combineUserActivitySystemPost(posts)},
                state: '',
                system_post_ids: posts.map(post => post.id),
                type: Posts.POST_TYPES.COMBINED_USER_ACTIVITY,
                user_activity_posts: posts,
                user_id: '',
                metadata: {},
            };
        },
    );
