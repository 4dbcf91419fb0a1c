import type {FileInfoRecord} from '@/model/files/types';
import {isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import {createIdsSelector, createSelector, createTableSelector} from '@/store/selectors/memoize/create';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GeneralState, GlobalState} from '@/store/state';
import {ImmutableMap, type Lookup, type Pickable} from '@/utils/immutable_map';
import {type ById, mapValues} from '@/utils/records';
import {
    cleanUpPostsInChannel,
    cleanUpThreadsInTeam,
    getAllFromPostsInChannel,
    getAllFromThreadsInTeam,
    listedThreads,
} from './lists';
import {applyRetention} from './retention';

/*
 * What the next start finds of the posts. It is asked for with each write to the device, and most of what happens
 * concerns none of them: then all of it stays the same object, and need not be written.
 */

/** The channels visited last in each team. Earlier versions remembered a single one. */
export const getLastChannelForTeam = createSelector(
    [(state: GlobalState) => state.views.team.lastChannelForTeam],
    (lastChannels): ById<string[]> => mapValues(lastChannels, channels => [channels].flat()),
);

/** An earlier version knew one policy for all posts. */
function withPolicies(general: GeneralState & {dataRetentionPolicy?: DataRetentionPolicies['global']}): GeneralState {
    const {dataRetentionPolicy: global, ...rest} = general;
    return global ? {...rest, dataRetention: {...rest.dataRetention, policies: {global}}} : general;
}

/** The policies hold by the day. */
const getDay = ({entities}: GlobalState) =>
    entities.general.dataRetention.policies ? new Date().toDateString() : undefined;

/** Which posts have to go today, and what is remembered of it. */
export const getRetention = createSelector(
    [
        (state: GlobalState) => state.entities.general,
        (state: GlobalState) => state.entities.channels.channelsInTeam,
        getDay,
    ],
    (stored, channelsInTeam) => {
        const general = withPolicies(stored);
        const {isExpired, dataRetention} = applyRetention(general.dataRetention, channelsInTeam);
        return {isExpired, general: {...general, dataRetention}};
    },
);

const getPosts = (state: GlobalState) => state.entities.posts.posts;

/** What was not sent is nowhere but here, wherever it was to go. */
export const findUnsent = ImmutableMap.finder<PostRecord>(isPostPendingOrFailed);
const getUnsent = createIdsSelector([getPosts], findUnsent);

/** The newest threads and posts, and those found or saved. */
const getLists = createTableSelector(
    [
        getPosts,
        getUnsent,
        getLastChannelForTeam,
        (state: GlobalState) => state.entities.posts.postsInChannel,
        (state: GlobalState) => state.entities.threads,
        (state: GlobalState) => state.entities.search,
        (state: GlobalState, keepCurrent: boolean) => (keepCurrent ? state.views.team.lastTeamId : undefined),
    ],
    (posts: Lookup<PostRecord>, unsent, lastChannelForTeam, blocks, {threads, threadsInTeam}, search, teamId) => {
        const channelIds = [...Object.values(lastChannelForTeam).flat(), ...unsent.map(post => post.channel_id)];
        const channelId = teamId && lastChannelForTeam[teamId]?.[0];
        const postsInChannel = cleanUpPostsInChannel(blocks, channelIds, channelId);
        const kept = cleanUpThreadsInTeam(posts, threads, threadsInTeam, teamId);
        const shownIds = [
            ...getAllFromThreadsInTeam(kept.threadsInTeam),
            ...getAllFromPostsInChannel(postsInChannel),
            ...search.results,
            ...search.flagged,
            ...unsent.flatMap(({id, root_id}) => [id, root_id]),
        ];
        return {...kept, postsInChannel, shownIds};
    },
);

/** What is shown or waits for being sent, less what the next start loads anew, with all that hangs on it. */
export const getKeptPosts = createTableSelector(
    [
        getLists,
        isCollapsedThreadsEnabled,
        (state: GlobalState) => getRetention(state).isExpired,
        (state: GlobalState) => state.entities.posts.pendingPostIds,
        (_state: GlobalState, keepCurrent: boolean) => keepCurrent,
        getPosts,
        (state: GlobalState) => state.entities.posts.postsInThread,
        (state: GlobalState) => state.entities.posts.reactions,
        (state: GlobalState) => state.entities.posts.openGraph,
        (state: GlobalState) => state.entities.files.fileIdsByPostId,
        (state: GlobalState) => state.entities.files.files,
    ],
    (
        lists,
        collapsed,
        isExpired,
        sending,
        keepCurrent,
        posts: Pickable<PostRecord>,
        postsInThread: Pickable<string[]>,
        reactions: Pickable<unknown>,
        openGraph: Pickable<unknown>,
        fileIds: Pickable<string[]>,
        files: Pickable<FileInfoRecord>,
    ) => {
        const kept = posts.pick(new Set(lists.shownIds));
        for (const [id, post] of kept) {
            if ((collapsed && post.root_id && !isPostPendingOrFailed(post)) || isExpired(post)) {
                kept.delete(id);
            } else if (!keepCurrent && sending.includes(id)) {
                // Nobody goes on sending after the next start, so the user has to see what was not sent.
                kept.set(id, {...post, failed: true});
            }
        }
        const keptOf = (ids: string[]) => ids.filter(id => kept.has(id));
        const threadsInTeam = mapValues(lists.threadsInTeam, keptOf);
        const fileIdsByPostId = fileIds.pick(kept);
        return {
            posts: {
                posts: kept,
                pendingPostIds: keepCurrent ? keptOf(sending) : [],
                postsInChannel: mapValues(lists.postsInChannel, blocks =>
                    blocks.map(block => ({...block, order: keptOf(block.order)})),
                ),
                postsInThread: postsInThread.pick(kept),
                reactions: reactions.pick(kept),
                openGraph: openGraph.pick(kept),
            },
            files: {files: files.pick(new Set([...fileIdsByPostId.values()].flat())), fileIdsByPostId},
            threads: {threads: listedThreads(lists.threads, threadsInTeam), threadsInTeam},
        };
    },
);
