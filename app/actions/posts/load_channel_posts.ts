import {setChannelRetryFailed, setLoadMorePostsVisible} from '@/actions/channels/channel_view';
import {withRetry} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {findPosts} from '@/model/posts/posts';
import type {PostListResponse} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';
import {getChannelSinceValue} from './channel_since';
import {askFor, changesSince, newestPage, type PostPage, pageRecords} from './post_pages';

interface Load {
    channelId: string;
    page: PostPage;
    batch: string;
    /** Whether everything in the channel is known then, up to the time of the request. */
    bringsUpToDate?: boolean;
    /** What else a success changes. */
    records?: Action[];
    /** Whether the answer tells if the channel has still older posts. */
    tellsOfOlder?: boolean;
    retryPolicy?: RetryPolicy;
}

/** Whether the channel was brought up to date in the time between two states. */
export const wasLoadedBetween = (before: GlobalState, after: GlobalState, channelId: string): boolean =>
    before.views.channel.lastGetPosts[channelId] !== after.views.channel.lastGetPosts[channelId];

const isShown = (state: GlobalState, channelId: string) => channelId === getCurrentChannelId(state);

/**
 * Loads what the state lacks of the channel on the screen, trying up to four times. One store update brings the posts,
 * and what the screen has to know of them, which may show another channel by then. Null when every try failed.
 */
export const loadForScreen =
    (plan: (state: GlobalState) => Load): Thunk<Promise<PostListResponse | null>> =>
    async (dispatch, getState, {client}) => {
        const asked = getState();
        const begun = client.now();
        const {channelId, page, batch, bringsUpToDate, records = [], tellsOfOlder, retryPolicy} = plan(asked);
        const {data: list} = await dispatch(withRetry(askFor(page), retryPolicy));
        if (!list) {
            if (isShown(getState(), channelId)) {
                dispatch(setChannelRetryFailed());
            }
            return null;
        }
        const actions = [...(await dispatch(pageRecords(page, list, asked))), ...records];
        if (wasLoadedBetween(asked, getState(), channelId)) {
            // Of two answers, nobody can tell which one knows what was deleted.
            return dispatch(loadForScreen(plan));
        }
        if (bringsUpToDate) {
            actions.push({
                type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME',
                channelId,
                time: client.getEarliestTime(begun),
            });
        }
        if (isShown(getState(), channelId)) {
            actions.push(setChannelRetryFailed(false));
            if (tellsOfOlder) {
                actions.push(setLoadMorePostsVisible(Boolean(list.prev_post_id)));
            }
        }
        dispatch(batchActions(actions, batch));
        return list;
    };

/** What the store lacks of a channel. Only changes tell which of the posts that it has were deleted. */
export const missedIn = (state: GlobalState, channelId: string): PostPage => {
    const ids = getPostIdsInChannel(state, channelId);
    return ids?.length ? changesSince(channelId, getChannelSinceValue(state, channelId, ids)) : newestPage(channelId);
};

/** Brings a channel up to date. */
export const loadPostsIfNecessaryWithRetry =
    (channelId: string, retryPolicy?: RetryPolicy): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        await dispatch(
            loadForScreen(state => ({
                channelId,
                page: missedIn(state, channelId),
                retryPolicy,
                batch: 'BATCH_LOAD_POSTS_IN_CHANNEL',
                bringsUpToDate: true,
                tellsOfOlder: !getPostIdsInChannel(state, channelId)?.length,
            })),
        );
        // Who wrote the posts is asked for apart from them, which may have failed.
        const postIds = getPostIdsInChannel(getState(), channelId) ?? [];
        const authors = findPosts(getAllPosts(getState()), postIds).map(({user_id}) => user_id);
        dispatch(withRetry(getMissingProfilesByIds([...new Set(authors)]), retryPolicy));
    };

/** Loads the channel's newest posts again, which tells nothing of what happened to older ones. */
export const refreshChannelWithRetry = (channelId: string): Thunk<Promise<PostListResponse | null>> =>
    loadForScreen(state => ({
        channelId,
        page: newestPage(channelId),
        batch: 'BATCH_GET_POSTS',
        bringsUpToDate: !getPostIdsInChannel(state, channelId)?.length,
    }));
