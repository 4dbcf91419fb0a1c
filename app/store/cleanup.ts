import {appVersion} from '@platform/device';
import {immutableMap} from '@/utils/immutable_map';
import {byId, groupBy} from '@/utils/records';
import {findUnsent, getLastChannelForTeam, keepFiles, keepPosts} from './cleanup/kept_posts';
import {getRetention} from './cleanup/retention';
import {captureException, LOGGER_SCRIPT_WARNING} from './crash_reporting';
import {initialState} from './initial_state';
import type {GlobalState} from './state';
import type {AppStore} from './store';

/**
 * Cuts the tree down to the newest threads and posts, and those found or saved. Posts that the server's retention
 * policies forbid are removed. `keepCurrent` keeps everything of the current team and channel.
 */
export function cleanUpState(state: GlobalState, keepCurrent = false): GlobalState {
    const {entities, views} = state;
    const {selectedPostId, currentFocusedPostId} = entities.posts;
    const {isExpired, general} = getRetention(state);
    const {posts, files, threads} = keepPosts(state, {isExpired, keepCurrent});
    return {
        ...state,
        entities: {
            ...entities,
            general,
            posts: {...initialState.entities.posts, ...posts, selectedPostId, currentFocusedPostId},
            files: {...initialState.entities.files, ...files},
            threads: {...entities.threads, ...threads},
        },
        views: {
            ...views,
            team: {...views.team, lastChannelForTeam: getLastChannelForTeam(state)},
            root: {...views.root, hydrationComplete: views.root.hydrationComplete || !state._persist},
        },
        _persist: {rehydrated: true},
    };
}

/** Returns the tree as it is when it can't be cleaned up, because that is better than losing it. */
export function tryCleanUp(state: GlobalState, store: Pick<AppStore, 'getState'>): GlobalState {
    try {
        return cleanUpState(state);
    } catch (error) {
        captureException(error, LOGGER_SCRIPT_WARNING, store);
        return state;
    }
}

/** Keeps posts that were not sent, with their files. */
function keepUnsent({posts, files}: GlobalState['entities']) {
    const unsent = findUnsent(posts.posts);
    const threads = groupBy(
        unsent.filter(post => post.root_id),
        post => post.root_id,
    );
    const kept = new Map(unsent.map(post => [post.id, post]));
    return {
        posts: {
            posts: immutableMap(kept),
            pendingPostIds: posts.pendingPostIds,
            postsInThread: immutableMap(new Map([...threads].map(([id, replies]) => [id, replies.map(byId)]))),
        },
        files: keepFiles(files, kept),
    };
}

/**
 * Returns the tree for a restart in place. It keeps the user, the current team, the server's settings, drafts and unsent
 * posts.
 */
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
            // Drafts are stored only on this device.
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
