import {withoutEmpty} from '@/model/drafts';
import {Posts} from '@/model/posts/constants';
import {findPosts, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord, StoredPost} from '@/model/posts/types';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {FilesState, GlobalState, PostsState, ThreadsState} from '@/store/state';
import {ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {type ById, mapValues} from '@/utils/records';
import {
    cleanUpPostsInChannel,
    cleanUpThreadsInTeam,
    dropUnlistedThreads,
    endAtMissingPost,
    getAllFromPostsInChannel,
    getAllFromThreadsInTeam,
} from './lists';

/** Returns the channels visited last, by team id. Earlier versions of the app stored a single channel. */
export const getLastChannelForTeam = ({views}: GlobalState): ById<string[]> =>
    mapValues(views.team.lastChannelForTeam, channels => (Array.isArray(channels) ? channels : [channels]));

/** Finds posts that were not sent. They exist only on this device, so they are kept in every channel. */
export const findUnsentPosts = ImmutableMap.finder<StoredPost>(isPostPendingOrFailed) as (
    posts: PostsState['posts'],
) => PostRecord[];

/** Returns the files of the given posts. */
export const pickFilesOfPosts = (
    {files, fileIdsByPostId}: FilesState,
    posts: Map<string, StoredPost>,
): Pick<FilesState, 'files' | 'fileIdsByPostId'> => {
    const keptIds = fileIdsByPostId.pick(posts);
    return {
        files: immutableMap(files.pick(new Set([...keptIds.values()].flat()))),
        fileIdsByPostId: immutableMap(keptIds),
    };
};

interface KeepOptions {
    isExpired: (post: PostRecord) => boolean;
    /**
     * Keeps all threads of the current team, all posts of the current channel, and the posts that are being sent.
     * Otherwise, the latter are marked as failed.
     */
    keepCurrent: boolean;
}

/**
 * Returns the posts to keep, with their files, reactions and link previews, and the threads: the newest ones of the
 * channels that the user visited last, with the root posts of replies among them, search results, saved and unsent posts,
 * and the root posts of unsent replies and of drafts. Drops expired posts and, if threads are collapsed, all sent replies.
 * Without `keepCurrent`, also drops deleted posts, unless an answer to them is unsent: after a raid, notices of deleted posts
 * would fill whole channels.
 */
export function cleanUpPosts(state: GlobalState, {isExpired, keepCurrent}: KeepOptions) {
    const {posts, threads, search, files} = state.entities;
    const lastChannelForTeam = getLastChannelForTeam(state);
    const unsent = findUnsentPosts(posts.posts);
    const teamId = keepCurrent ? state.views.team.lastTeamId : '';
    const channelIds = [...Object.values(lastChannelForTeam).flat(), ...unsent.map(post => post.channel_id)];
    const postsInChannel = cleanUpPostsInChannel(posts.postsInChannel, channelIds, lastChannelForTeam[teamId]?.[0]);
    const {threadsInTeam} = cleanUpThreadsInTeam(posts.posts, threads.threads, threads.threadsInTeam, teamId);

    const listedIds = getAllFromPostsInChannel(postsInChannel);
    const answeredIds = new Set([
        ...unsent.map(post => post.root_id),
        ...Object.keys(withoutEmpty(state.views.thread.drafts)),
    ]);
    const kept = posts.posts.pick(
        new Set([
            ...getAllFromThreadsInTeam(threadsInTeam),
            ...listedIds,
            // Replies in a channel name the author of their root post.
            ...findPosts(posts.posts, listedIds).map(post => post.root_id),
            ...search.results,
            ...search.flagged,
            ...unsent.map(({id}) => id),
            ...answeredIds,
        ]),
    );
    const hidesReplies = isCollapsedThreadsEnabled(state);
    for (const [id, post] of kept) {
        const isDeleted = post.state === Posts.POST_DELETED && !keepCurrent && !answeredIds.has(id);
        const isDropped = isDeleted || (hidesReplies && post.root_id) || (post.id && isExpired(post));
        if (!isPostPendingOrFailed(post) && isDropped) {
            kept.delete(id);
        } else if (!keepCurrent && posts.pendingPostIds.includes(id)) {
            // After a restart nothing sends this post any more, so it is marked as failed.
            kept.set(id, {...post, failed: true});
        }
    }

    const keepIds = (ids: string[]) => ids.filter(id => kept.has(id));
    const keptThreadsInTeam = mapValues(threadsInTeam, keepIds);
    return {
        posts: {
            posts: immutableMap(kept),
            pendingPostIds: keepCurrent ? keepIds(posts.pendingPostIds) : [],
            postsInChannel: mapValues(postsInChannel, blocks =>
                blocks
                    .map(block => endAtMissingPost(block, posts.posts))
                    .map(block => ({...block, order: keepIds(block.order)})),
            ),
            postsInThread: immutableMap(posts.postsInThread.pick(kept)),
            reactions: immutableMap(posts.reactions.pick(kept)),
            openGraph: immutableMap(posts.openGraph.pick(kept)),
        } satisfies Partial<PostsState>,
        files: pickFilesOfPosts(files, kept),
        threads: {
            threads: dropUnlistedThreads(threads.threads, keptThreadsInTeam),
            threadsInTeam: keptThreadsInTeam,
        } satisfies Partial<ThreadsState>,
    };
}
