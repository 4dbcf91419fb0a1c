import {appVersion} from '@platform/device';
import type {PostRecord} from '@/model/posts/types';
import type {DataRetentionPolicies} from '@/model/server';
import {mapValues} from '@/utils/records';
import {type Table, table} from '@/utils/table';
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
import {isCollapsedThreadsEnabled} from './selectors/preferences';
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

/** The posts that are shown, or wait in a thread for being sent again, less those that the next start loads anew. */
function findKept(state: GlobalState, shown: string[], isExpired: (post: PostRecord) => boolean) {
    const {posts, postsInThread, pendingPostIds} = state.entities.posts;
    const ids = new Set(shown);
    for (const id of [...pick(postsInThread, ids).values()].flat()) {
        if (posts.get(id)?.failed) {
            ids.add(id);
        }
    }
    const sending = new Set(pendingPostIds);
    const collapsed = isCollapsedThreadsEnabled(state);
    const kept = pick(posts, ids);
    for (const [id, post] of kept) {
        // What could not be sent is nowhere but here.
        const isTransient = !post.failed && (sending.has(id) || (collapsed && post.root_id));
        if (isTransient || isExpired(post)) {
            kept.delete(id);
        }
    }
    return kept;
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
    const postsInChannel = cleanUpPostsInChannel(posts.postsInChannel, lastChannelForTeam, channelId);

    const general = withPolicies(entities.general);
    const {isExpired, dataRetention} = applyRetention(general.dataRetention, entities.channels.channelsInTeam);
    const shown = [
        ...getAllFromThreadsInTeam(threadsInTeam),
        ...getAllFromPostsInChannel(postsInChannel),
        ...entities.search.results,
        ...entities.search.flagged,
    ];
    const kept = findKept(state, shown, isExpired);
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
                pendingPostIds: keptOf(posts.pendingPostIds),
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
 * forbid goes, and so does what was still being sent.
 */
export const cleanUpState = (state: GlobalState, keepCurrent = false): GlobalState =>
    revive(initialState, cutDown(state, keepCurrent));

/** What stays when the app starts anew in place: who is signed in, where, and how the server is set up. */
export function getStateForReset(initial: GlobalState, state: GlobalState): GlobalState {
    const {general, users, teams, preferences} = state.entities;
    const {currentUserId} = users;
    const {currentTeamId} = teams;
    const currentTeam = <V>(map: Record<string, V>) =>
        Object.fromEntries(Object.entries(map).filter(([id]) => id === currentTeamId));
    return {
        ...initial,
        app: {...state.app, previousVersion: appVersion},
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
        },
        errors: state.errors,
        views: {
            ...initial.views,
            selectServer: state.views.selectServer,
            root: {...initial.views.root, hydrationComplete: true},
        },
        // The socket stays up through a restart in place.
        websocket: state.websocket,
        _persist: {rehydrated: true},
    };
}
