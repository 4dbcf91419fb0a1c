import {
    comparePosts,
    findPost,
    findPosts,
    isPostCommentMention,
    isPostEphemeral,
    isPostOwner,
} from '@/model/posts/posts';
import type {LinkMetadata, PostBlock, PostRecord} from '@/model/posts/types';
import {getPreferenceKey, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import type {UserRecord} from '@/model/users/types';
import {lookUp} from '@/store/fields';
import {getCurrentChannelId} from '@/store/selectors/current';
import {createIdsSelector, createSelector, createTableSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import type {Lookup} from '@/utils/table';

type Posts = Lookup<PostRecord>;
type Threads = Lookup<string[]>;

export const getAllPosts = (state: GlobalState) => state.entities.posts.posts;

export const getPost = (state: GlobalState, postId: string): PostRecord | undefined =>
    findPost({get: id => lookUp(state.entities.posts, 'posts', id)}, postId);

export const isPostFlagged = (postId: string, preferences: Record<string, PreferenceRecord>): boolean =>
    getPreferenceKey(Preferences.CATEGORY_FLAGGED_POST, postId) in preferences;

export const isPostSelected = (state: GlobalState, postId: string): boolean =>
    Boolean(postId) && state.entities.posts.selectedPostId === postId;

export const getReactionsForPosts = (state: GlobalState) => state.entities.posts.reactions;

export const postHasReactions = (state: GlobalState, postId: string): boolean =>
    Object.keys(lookUp(state.entities.posts, 'reactions', postId) ?? {}).length > 0;

export const getOpenGraphMetadata = (state: GlobalState) => state.entities.posts.openGraph;

export const getOpenGraphMetadataForUrl = (state: GlobalState, postId: string, url: string) =>
    getOpenGraphMetadata(state).get(postId)?.[url] as LinkMetadata | undefined;

export const getExpandedLink = (state: GlobalState, url: string): string | undefined =>
    state.entities.posts.expandedURLs[url];

export const getPostsInThread = (state: GlobalState) => state.entities.posts.postsInThread;

export const getThreadForPost = (state: GlobalState, postId: string, rootId?: string): string[] | undefined =>
    lookUp(state.entities.posts, 'postsInThread', rootId || postId);

export const isRootPost = (state: GlobalState, postId: string): boolean =>
    Boolean(lookUp(state.entities.posts, 'postsInThread', postId)?.length);

/** With the replies that a search found, which no list of replies tells of. */
export const makeGetPostIdsForThread = () =>
    createIdsSelector([getAllPosts, (_state: GlobalState, rootId: string) => rootId], (posts, rootId) => {
        const thread = findPosts(posts, [rootId]);
        if (thread.length) {
            posts.forEach(post => {
                if (post.root_id === rootId) {
                    thread.push(post);
                }
            });
        }
        return thread.sort(comparePosts).map(byId);
    });

/** Cuts a list of ids to one of them and its neighbours: so many older and newer ones, or all for −1. */
function idsAround(ids: string[], postId: string, older = 30, newer = 30): string[] {
    const index = ids.indexOf(postId);
    return ids.slice(newer < 0 ? 0 : Math.max(index - newer, 0), older < 0 ? undefined : index + older + 1);
}

export function makeGetPostIdsForThreadWithLimit() {
    const getIds = makeGetPostIdsForThread();
    const getWindow = (state: GlobalState, rootId: string, postId: string, older?: number, newer?: number) => {
        const ids = getIds(state, rootId);
        return ids.includes(postId) ? idsAround(ids, postId, older, newer) : ids;
    };
    return createIdsSelector([getWindow], ids => ids);
}

export const makeGetCommentCountForPost = () =>
    createTableSelector(
        [getAllPosts, getPostsInThread, (_state: GlobalState, post?: PostRecord) => post?.id],
        (posts: Posts, threads: Threads, postId = '') =>
            findPosts(posts, threads.get(postId)).filter(reply => !isPostEphemeral(reply)).length,
    );

/** Whether the user is to be told of a comment that stands among the given replies. */
export const mentionsUser = (posts: Posts, post: PostRecord, replies: PostRecord[], currentUser: UserRecord): boolean =>
    isPostCommentMention({
        post,
        currentUser,
        threadRepliedToByCurrentUser: replies.some(reply => isPostOwner(currentUser.id, reply)),
        rootPost: findPost(posts, post.root_id || post.id),
    });

/** Looks for a run of a channel's posts. `null` when nothing of the channel was ever loaded. */
function findBlock(
    state: GlobalState,
    channelId: string,
    test: (block: PostBlock) => boolean | undefined,
): PostBlock | null | undefined {
    const blocks = state.entities.posts.postsInChannel[channelId];
    return blocks ? blocks.find(test) : null;
}

const isRecent = ({recent}: PostBlock): boolean => recent;

export const getRecentPostsChunkInChannel = (state: GlobalState, channelId: string) =>
    findBlock(state, channelId, isRecent);

export const getPostIdsInChannel = (state: GlobalState, channelId: string): string[] | null =>
    getRecentPostsChunkInChannel(state, channelId)?.order ?? null;

export const getPostIdsInCurrentChannel = (state: GlobalState): string[] | null =>
    getPostIdsInChannel(state, getCurrentChannelId(state));

const getLastPosts = createIdsSelector(
    [getAllPosts, (state: GlobalState) => state.entities.posts.postsInChannel],
    (posts, channels) =>
        findPosts(
            posts,
            Object.values(channels).map(blocks => blocks.find(isRecent)?.order[0] ?? ''),
        ),
);

export const getLastPostPerChannel = createSelector(
    [getLastPosts],
    (posts): Record<string, PostRecord> => Object.fromEntries(posts.map(post => [post.channel_id, post])),
);

export const makeGetPostsChunkAroundPost = () =>
    createIdsSelector(
        [
            (state: GlobalState, _postId: string, channelId: string) => state.entities.posts.postsInChannel[channelId],
            (_state: GlobalState, postId: string) => postId,
        ],
        (blocks, postId) => (blocks ? blocks.findLast(({order}) => order.includes(postId)) : null),
    );

export interface Neighbours {
    postsBeforeCount?: number;
    postsAfterCount?: number;
}

export function makeGetPostIdsAroundPost() {
    const getBlock = makeGetPostsChunkAroundPost();
    const getWindow = (
        state: GlobalState,
        postId: string,
        channelId: string,
        {postsBeforeCount, postsAfterCount}: Neighbours = {},
    ) => {
        const block = getBlock(state, postId, channelId);
        return block ? idsAround(block.order, postId, postsBeforeCount, postsAfterCount) : null;
    };
    return createIdsSelector([getWindow], ids => ids);
}
