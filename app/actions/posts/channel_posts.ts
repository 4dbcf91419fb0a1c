import {setChannelRetryFailed, setLoadMorePostsVisible} from '@/actions/channels/channel_view';
import {type AsyncAction, insist} from '@/actions/frame';
import {getChannelSinceValue} from '@/actions/sidebar/channel_visibility';
import {getMissingProfilesByIds} from '@/actions/users/users';
import {findPosts, isPendingPost, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostListResponse} from '@/model/posts/types';
import {ViewTypes} from '@/model/views';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {toRecords} from './post_loading';
import {askFor, changesSince, type PostPage, pageBefore, pageOfChannel} from './post_pages';
import {postDeleted} from './post_records';

/* Loads the posts of the channel on the screen. By the time they arrive, the screen may show another channel. */

const isShown = (state: GlobalState, channelId: string) => channelId === getCurrentChannelId(state);

/** Null when every try failed, which the channel's screen is told. */
export const fetchPostActionWithRetry =
    <T>(channelId: string, fetch: AsyncAction<T>, retries?: number): Thunk<Promise<T | null>> =>
    async (dispatch, getState) => {
        const {data = null} = await dispatch(insist(fetch, retries));
        if (!data && isShown(getState(), channelId)) {
            dispatch(setChannelRetryFailed());
        }
        return data;
    };

interface Load {
    channelId: string;
    page: PostPage;
    batch: string;
    /** What else a success changes. */
    records: () => Action[];
    /** Whether the answer has all of the channel's newest posts, and not those alone that changed. */
    hasNewest?: boolean;
    /** Whether the answer tells if the channel has still older posts. */
    tellsOfOlder?: boolean;
}

/** Posts that were known when the newest ones were asked for, and that the answer should have but has not, were deleted. */
function findDeleted(asked: GlobalState, channelId: string, {order, posts, prev_post_id}: PostListResponse): Action[] {
    const since = (prev_post_id && posts[order.at(-1) ?? '']?.create_at) || 0;
    return findPosts(getAllPosts(asked), getPostIdsInChannel(asked, channelId) ?? [])
        .filter(({id, create_at}) => create_at > since && !order.includes(id))
        .filter(post => !isPostPendingOrFailed(post) && !isPostEphemeral(post))
        .map(postDeleted);
}

/** One store update brings the posts, and what the screen has to know of them. */
const load =
    ({channelId, page, batch, records, hasNewest, tellsOfOlder}: Load): Thunk<Promise<PostListResponse | null>> =>
    async (dispatch, getState) => {
        const asked = getState();
        const list = await dispatch(fetchPostActionWithRetry(channelId, askFor(page)));
        if (list) {
            const actions = [...(await dispatch(toRecords(list, page))), ...records()];
            if (hasNewest) {
                actions.push(...findDeleted(asked, channelId, list));
            }
            if (isShown(getState(), channelId)) {
                actions.push(setChannelRetryFailed(false));
                if (tellsOfOlder) {
                    actions.push(setLoadMorePostsVisible(list.prev_post_id !== ''));
                }
            }
            dispatch(batchActions(actions, batch));
        }
        return list;
    };

/** Brings a channel up to date: where the store has enough of it, with what changed alone. */
export const loadPostsIfNecessaryWithRetry =
    (channelId: string, enough: number = ViewTypes.POST_VISIBILITY_CHUNK_SIZE): Thunk<Promise<void>> =>
    async (dispatch, getState, {client}) => {
        const state = getState();
        const begun = client.now();
        const postIds = getPostIdsInChannel(state, channelId) ?? [];
        const isKnown = postIds.length >= enough;
        await dispatch(
            load({
                channelId,
                page: isKnown
                    ? changesSince(channelId, getChannelSinceValue(state, channelId, postIds))
                    : pageOfChannel(channelId),
                batch: 'BATCH_LOAD_POSTS_IN_CHANNEL',
                records: () => [
                    {type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time: client.getEarliestTime(begun)},
                ],
                hasNewest: !isKnown,
                tellsOfOlder: !isKnown,
            }),
        );
        // Who wrote the posts is asked for apart from them, which may have failed.
        const authors = findPosts(getAllPosts(getState()), postIds).map(({user_id}) => user_id);
        dispatch(getMissingProfilesByIds([...new Set(authors)]));
    };

export const refreshChannelWithRetry = (channelId: string): Thunk<Promise<PostListResponse | null>> =>
    load({channelId, page: pageOfChannel(channelId), batch: 'BATCH_GET_POSTS', records: () => [], hasNewest: true});

/** Loads older posts than those shown. False when there are no more of them, or none could be had. */
export const increasePostVisibility =
    (channelId: string, oldestPostId?: string): Thunk<Promise<boolean>> =>
    async (dispatch, getState) => {
        const state = getState();
        const isLoading = state.views.channel.loadingPosts[channelId];
        if (!oldestPostId || isLoading || isPendingPost(oldestPostId, getCurrentUserId(state))) {
            return true;
        }
        dispatch({type: 'LOADING_POSTS', channelId, data: true});
        const loaded: Action = {type: 'LOADING_POSTS', channelId, data: false};
        const list = await dispatch(
            load({
                channelId,
                page: pageBefore(channelId, oldestPostId),
                batch: 'BATCH_LOAD_MORE_POSTS',
                records: () => [loaded],
                tellsOfOlder: true,
            }),
        );
        if (!list) {
            dispatch(loaded);
        }
        return Boolean(list?.prev_post_id);
    };
