/*
 * Loads posts so that one batched update brings them together with their place in the store and
 * the users they need. `loading` makes a thunk from a page: it asks, lets `toRecords` gather the
 * actions, and dispatches them at once. Because gathering includes another wait for the server,
 * state that matters for placing is read after it. `loadUnreadChannelPosts` does the same for many
 * channels in a single update.
 */
import {setChannelRetryFailed} from '@/actions/channels/channel_view';
import {getEmojisInPosts} from '@/actions/emojis/emojis';
import {type AsyncAction, quietCall} from '@/actions/frame';
import {getChannelSinceValue} from '@/actions/sidebar/channel_visibility';
import {isArchivedChannel, isUnreadChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getNeededPostData} from '@/store/selectors/post_needs';
import {getPostIdsInChannel} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import * as pages from './post_pages';
import {receivedPost, receivedPosts} from './post_records';

/*
 * How the screens load posts: each load is one store update that brings the posts with all that it takes to show them.
 * Failures are for the caller, who tries again.
 */

/** Fetches who wrote the posts and who is mentioned in them, as far as the store lacks it. Posts show without it too. */
export const getPostsAdditionalDataBatch =
    (posts: PostRecord[] = []): Thunk<Promise<{data: Action[]}>> =>
    async (dispatch, getState) => {
        if (!posts.length) {
            return {data: []};
        }
        // Not awaited, so emoji do not hold up the posts.
        dispatch(getEmojisInPosts(posts));
        const {userIds, usernames, statuses} = getNeededPostData(getState(), posts);
        // The three requests succeed or fail together: if one rejects, the results of the others
        // are lost too.
        const {data} = await dispatch(
            quietCall(client =>
                Promise.all([
                    userIds.length ? client.getProfilesByIds(userIds) : [],
                    usernames.length ? client.getProfilesByUsernames(usernames) : [],
                    statuses.length ? client.getStatusesByIds(statuses) : [],
                ]),
            ),
        );
        // After a failure there is no `data`; the lists are then empty, and the posts are still
        // stored.
        const [authors = [], mentioned = [], found = []] = data ?? [];
        const users = [...authors, ...mentioned].filter(({id}) => id !== getCurrentUserId(getState()));
        const actions: Action[] = [];
        if (users.length) {
            actions.push({type: 'RECEIVED_PROFILES_LIST', data: users});
        }
        if (found.length) {
            actions.push({type: 'RECEIVED_STATUSES', data: found});
        }
        // Handed back instead of dispatched, so that the caller can put them into the same batch
        // as the posts.
        return {data: actions};
    };

/** A page with all that it takes to show it. */
export const toRecords =
    (list: PostListResponse, {place}: pages.PostPage): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        const {data} = await dispatch(getPostsAdditionalDataBatch(Object.values(list.posts)));
        // The state is read after the wait above, so the place takes account of posts that came in
        // meanwhile. The posts themselves go before the action that places them.
        return [receivedPosts(list), place(list, getState()), ...data];
    };

/**
 * `also` adds actions that depend on the state and the arguments at the time when everything has
 * arrived.
 */
const loading =
    <Args extends unknown[]>(
        batch: string,
        toPage: (...args: Args) => pages.PostPage,
        also: (state: GlobalState, ...args: Args) => Action[] = () => [],
    ) =>
    (...args: Args): AsyncAction<PostListResponse> =>
    async (dispatch, getState) => {
        const page = toPage(...args);
        const result = await dispatch(pages.askFor(page));
        if (result.data) {
            const records = await dispatch(toRecords(result.data, page));
            dispatch(batchActions([...also(getState(), ...args), ...records], batch));
        }
        // On an error no batch is dispatched, and the caller finds the error here.
        return result;
    };

/**
 * The mark is cleared only if the channel is still the current one when the answer is in. A user
 * who has moved on keeps the mark that belongs to the other channel.
 */
export const getPosts = loading('BATCH_GET_POSTS', pages.pageOfChannel, (state, channelId) =>
    channelId === getCurrentChannelId(state) ? [setChannelRetryFailed(false)] : [],
);
export const getPostsBefore = loading('BATCH_GET_POSTS_BEFORE', pages.pageBefore);
export const getPostsSince = loading('BATCH_GET_POSTS_SINCE', pages.changesSince);
export const getPostsAround = loading('BATCH_GET_POSTS_AROUND', pages.pageAround);

/** With all replies, however the user reads them. */
const threadOf = (rootId: string): pages.PostPage => ({
    ...pages.wholeThread(rootId),
    // Stands after the spread so that it replaces the page's own `ask` and leaves out the setting
    // for collapsed threads; the placing stays the same.
    ask: client => client.getPostThread(rootId),
});

const loadThread = loading('BATCH_GET_POSTS_THREAD', threadOf);

/** With `skipDispatch`, the caller gets the records for a store update of its own. */
export function getPostThread(rootId: string, skipDispatch: true): AsyncAction<Action[]>;
export function getPostThread(rootId: string, skipDispatch?: false): AsyncAction<PostListResponse>;
/**
 * The flag decides what `data` is: store actions with `true`, the server's list otherwise. The
 * overloads let callers rely on that without a check.
 */
export function getPostThread(rootId: string, skipDispatch = false): AsyncAction<Action[] | PostListResponse> {
    if (!skipDispatch) {
        return loadThread(rootId);
    }
    return async dispatch => {
        const page = threadOf(rootId);
        const {data, error} = await dispatch(pages.askFor(page));
        // These actions are not in the store yet: unless the caller dispatches them, the thread
        // does not show.
        return data ? {data: await dispatch(toRecords(data, page))} : {error};
    };
}

/**
 * Stores one post with the users it needs in a single batch, but gives it no place among the posts
 * of its channel.
 */
export const getPost =
    (postId: string): AsyncAction<PostRecord> =>
    async dispatch => {
        const result = await dispatch(quietCall(client => client.getPost(postId)));
        if (result.data) {
            const {data: needed} = await dispatch(getPostsAdditionalDataBatch([result.data]));
            dispatch(batchActions([receivedPost(result.data), ...needed], 'BATCH_GET_POST'));
        }
        return result;
    };

/** What the store lacks of a channel's newest posts. */
const newestOf = (state: GlobalState, channelId: string): pages.PostPage => {
    // An empty list counts as never loaded, like a missing one, and leads to the first page.
    // Otherwise only the changes since a time worked out from the known posts are asked for.
    const ids = getPostIdsInChannel(state, channelId);
    return ids?.length
        ? pages.changesSince(channelId, getChannelSinceValue(state, channelId, ids))
        : pages.pageOfChannel(channelId);
};

/** Has the posts of unread channels at hand before the user opens them. */
export const loadUnreadChannelPosts =
    (channels: ChannelRecord[], members: ChannelMemberRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState, {client}) => {
        // Channels are chosen and pages built from this one snapshot; placing further down reads
        // the state afresh.
        const state = getState();
        const collapsedThreads = isCollapsedThreadsEnabled(state);
        const memberships = Object.fromEntries(members.map(member => [member.channel_id, member]));
        const unread = channels.filter(
            channel =>
                channel.id !== getCurrentChannelId(state) &&
                !isArchivedChannel(channel) &&
                isUnreadChannel(memberships, channel, collapsedThreads),
        );
        // What happens while the answers are on their way is asked for again the next time.
        const begun = client.now();
        // Keeps the page with its answer, as the same page has to place it later.
        const load = async ({id: channelId}: ChannelRecord) => {
            const page = newestOf(state, channelId);
            return {channelId, page, list: await page.ask(client, collapsedThreads)};
        };
        // One failed request rejects the whole round: `data` falls back to an empty list, and no
        // channel is stored or stamped with a time.
        const {data = []} = await dispatch(quietCall(() => Promise.all(unread.map(load))));
        // A channel whose answer has no posts in its order gets neither a place nor a new time.
        const loaded = data.filter(({list}) => list.order.length);
        if (!loaded.length) {
            return;
        }
        // Say the requests began at 100 and were answered at 130. A post written at 110 may be in
        // no answer; a stamp of 130 would skip it next time, one that goes back to 100 does not.
        const time = client.getEarliestTime(begun);
        const posts = loaded.flatMap(({list}) => Object.values(list.posts));
        // Asked for once for all channels, so authors who write in several of them are looked up
        // together.
        const {data: needed} = await dispatch(getPostsAdditionalDataBatch(posts));
        const placed = loaded.flatMap(({channelId, page, list}): Action[] => [
            page.place(list, getState()),
            {type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time},
        ]);
        // Posts first, then their places and times, then users, all in one update however many
        // channels there are.
        dispatch(batchActions([receivedPosts({posts}), ...placed, ...needed]));
    };
