import {appVersion} from '@platform/device';
import {isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {groupBy, mapValues} from '@/utils/records';
import {Table, table} from '@/utils/table';
import {
    cleanUpPostsInChannel,
    cleanUpThreadsInTeam,
    getAllFromPostsInChannel,
    getAllFromThreadsInTeam,
    getLastChannelForTeam,
    listedThreads,
} from './cleanup/lists';
import {applyRetention} from './cleanup/retention';
import {initialState} from './initial_state';
import {revive} from './persistence/revive';
import type {GeneralState, GlobalState} from './state';

/** Looking up a key costs as much as passing over two entries, so a short table is walked through. */
function pick<V>(from: Table<V>, keys: Set<string> | Map<string, unknown>): Map<string, V> {
    const picked = new Map<string, V>();
    if (from.size < 2 * keys.size) {
        from.forEach((value, key) => {
            if (keys.has(key)) {
                picked.set(key, value);
            }
        });
        return picked;
    }
    for (const key of keys.keys()) {
        const value = from.get(key);
        if (value !== undefined) {
            picked.set(key, value);
        }
    }
    return picked;
}

/** An earlier version knew one policy for all posts. */
function withPolicies(general: GeneralState & {dataRetentionPolicy?: DataRetentionPolicies['global']}): GeneralState {
    const {dataRetentionPolicy: global, ...rest} = general;
    return global ? {...rest, dataRetention: {...rest.dataRetention, policies: {global}}} : general;
}

/** What was not sent is nowhere but here, wherever it was to go. */
const findUnsent = Table.finder<PostRecord>(isPostPendingOrFailed);

/** The posts that are shown or wait for being sent, less those that the next start loads anew. */
function findKept(state: GlobalState, ids: string[], isExpired: (post: PostRecord) => boolean) {
    const collapsed = isCollapsedThreadsEnabled(state);
    const kept = pick(state.entities.posts.posts, new Set(ids));
    for (const [id, post] of kept) {
        if ((collapsed && post.root_id && !isPostPendingOrFailed(post)) || isExpired(post)) {
            kept.delete(id);
        }
    }
    return kept;
}

/** Nobody goes on sending after the next start, so the user has to see what was not sent. */
function failUnsent(kept: Map<string, PostRecord>, sending: string[]): void {
    for (const id of sending) {
        const post = kept.get(id);
        if (post) {
            kept.set(id, {...post, failed: true});
        }
    }
}

/** The tree as `cleanUpState` leaves it, with plain maps in place of tables, which take longer to build. */
export function cutDown(state: GlobalState, keepCurrent = false) {
    const {entities, views} = state;
    const {posts} = entities;
    const lastChannelForTeam = getLastChannelForTeam(state);
    const teamId = keepCurrent ? views.team.lastTeamId : undefined;
    const channelId = teamId && lastChannelForTeam[teamId]?.[0];
    const {threads, threadsInTeam} = cleanUpThreadsInTeam(
        posts.posts,
        entities.threads.threads,
        entities.threads.threadsInTeam,
        teamId,
    );
    const unsent = findUnsent(posts.posts);
    const channelIds = [...Object.values(lastChannelForTeam).flat(), ...unsent.map(post => post.channel_id)];
    const postsInChannel = cleanUpPostsInChannel(posts.postsInChannel, channelIds, channelId);

    const general = withPolicies(entities.general);
    const {isExpired, dataRetention} = applyRetention(general.dataRetention, entities.channels.channelsInTeam);
    const shown = [
        ...getAllFromThreadsInTeam(threadsInTeam),
        ...getAllFromPostsInChannel(postsInChannel),
        ...entities.search.results,
        ...entities.search.flagged,
        ...unsent.flatMap(({id, root_id}) => [id, root_id]),
    ];
    const kept = findKept(state, shown, isExpired);
    if (!keepCurrent) {
        failUnsent(kept, posts.pendingPostIds);
    }
    const keptOf = (ids: string[]) => ids.filter(id => kept.has(id));
    const keptThreads = mapValues(threadsInTeam, keptOf);
    const fileIdsByPostId = pick(entities.files.fileIdsByPostId, kept);

    return {
        ...state,
        entities: {
            ...entities,
            general: {...general, dataRetention},
            posts: {
                posts: kept,
                pendingPostIds: keepCurrent ? keptOf(posts.pendingPostIds) : [],
                postsInChannel: mapValues(postsInChannel, blocks =>
                    blocks.map(block => ({...block, order: keptOf(block.order)})),
                ),
                postsInThread: pick(posts.postsInThread, kept),
                reactions: pick(posts.reactions, kept),
                openGraph: pick(posts.openGraph, kept),
                selectedPostId: posts.selectedPostId,
                currentFocusedPostId: posts.currentFocusedPostId,
            },
            files: {
                files: pick(entities.files.files, new Set([...fileIdsByPostId.values()].flat())),
                fileIdsByPostId,
            },
            threads: {
                threads: listedThreads(threads, keptThreads),
                threadsInTeam: keptThreads,
                counts: entities.threads.counts,
            },
        },
        views: {
            ...views,
            team: {...views.team, lastChannelForTeam},
            root: {...views.root, hydrationComplete: views.root.hydrationComplete || !state._persist},
        },
        _persist: {rehydrated: true},
    };
}

/**
 * Cuts the tree down to the newest threads and posts, and those found or saved. What the server's retention policies
 * forbid goes.
 */
export const cleanUpState = (state: GlobalState, keepCurrent = false): GlobalState =>
    revive(initialState, cutDown(state, keepCurrent));

/** What was not sent, with the files that belong to it. */
function keepUnsent({posts, files}: GlobalState['entities']) {
    const unsent = findUnsent(posts.posts);
    const threads = groupBy(
        unsent.filter(post => post.root_id),
        post => post.root_id,
    );
    const kept = new Map(unsent.map(post => [post.id, post]));
    const fileIdsByPostId = pick(files.fileIdsByPostId, kept);
    return {
        posts: {
            posts: table(kept),
            pendingPostIds: posts.pendingPostIds,
            postsInThread: table(new Map([...threads].map(([id, replies]) => [id, replies.map(reply => reply.id)]))),
        },
        files: {
            files: table(pick(files.files, new Set([...fileIdsByPostId.values()].flat()))),
            fileIdsByPostId: table(fileIdsByPostId),
        },
    };
}

/** What stays when the app starts anew in place: who is signed in, where, how the server is set up, and what is unsent. */
export function getStateForReset(initial: GlobalState, state: GlobalState): GlobalState {
    const {general, users, teams, preferences} = state.entities;
    const {posts, files} = keepUnsent(state.entities);
    const {currentUserId} = users;
    const {currentTeamId} = teams;
    const currentTeam = <V>(map: Record<string, V>) =>
        Object.fromEntries(Object.entries(map).filter(([id]) => id === currentTeamId));
    return {
        ...initial,
        app: {...state.app, previousVersion: appVersion},
        device: state.device,
        entities: {
            ...initial.entities,
            general,
            users: {
                ...initial.entities.users,
                currentUserId,
                profiles: table(pick(users.profiles, new Set([currentUserId]))),
            },
            teams: {
                ...initial.entities.teams,
                currentTeamId,
                teams: currentTeam(teams.teams),
                myMembers: currentTeam(teams.myMembers),
            },
            preferences,
            posts: {...initial.entities.posts, ...posts},
            files: {...initial.entities.files, ...files},
        },
        errors: state.errors,
        views: {
            ...initial.views,
            // What the user has written is nowhere but here.
            channel: {...initial.views.channel, drafts: state.views.channel.drafts},
            thread: state.views.thread,
            selectServer: state.views.selectServer,
            root: {...initial.views.root, hydrationComplete: true, deepLinkURL: state.views.root.deepLinkURL},
        },
        // The socket stays up through a restart in place.
        websocket: state.websocket,
        _persist: {rehydrated: true},
    };
}
