import {appVersion} from '@platform/device';
import {immutableMap} from '@/utils/immutable_map';
import {groupBy} from '@/utils/records';
import {findUnsent, getKeptPosts, getLastChannelForTeam, getRetention} from './cleanup/kept_posts';
import {initialState} from './initial_state';
import {revive} from './persistence/revive';
import type {GlobalState} from './state';

/** The tree as `cleanUpState` leaves it, with plain maps in place of tables, which take longer to build. */
export function cutDown(state: GlobalState, keepCurrent = false) {
    const {entities, views} = state;
    const {selectedPostId, currentFocusedPostId} = entities.posts;
    const {posts, files, threads} = getKeptPosts(state, keepCurrent);
    return {
        ...state,
        entities: {
            ...entities,
            general: getRetention(state).general,
            posts: {...posts, selectedPostId, currentFocusedPostId},
            files,
            threads: {...threads, counts: entities.threads.counts},
        },
        views: {
            ...views,
            team: {...views.team, lastChannelForTeam: getLastChannelForTeam(state)},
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
    const fileIdsByPostId = files.fileIdsByPostId.pick(kept);
    return {
        posts: {
            posts: immutableMap(kept),
            pendingPostIds: posts.pendingPostIds,
            postsInThread: immutableMap(
                new Map([...threads].map(([id, replies]) => [id, replies.map(reply => reply.id)])),
            ),
        },
        files: {
            files: immutableMap(files.files.pick(new Set([...fileIdsByPostId.values()].flat()))),
            fileIdsByPostId: immutableMap(fileIdsByPostId),
        },
    };
}

/** What stays when the app starts anew in place: who is signed in, where, how the server is set up, and what is unsent. */
export function getStateForReset(initial: GlobalState, state: GlobalState): GlobalState {
    const {general, users, teams, preferences, calls} = state.entities;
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
                profiles: immutableMap(users.profiles.pick(new Set([currentUserId]))),
            },
            teams: {
                ...initial.entities.teams,
                currentTeamId,
                teams: currentTeam(teams.teams),
                myMembers: currentTeam(teams.myMembers),
            },
            preferences,
            // A joined call goes on.
            calls,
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
