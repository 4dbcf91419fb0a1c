import {appVersion} from '@platform/device';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import {findPosts} from '@/model/posts/posts';
import {captureException, LOGGER_SCRIPT_WARNING} from '@/store/crash_reporting';
import {initialState} from '@/store/initial_state';
import type {GlobalState} from '@/store/state';
import type {AppStore} from '@/store/store';
import {immutableMap} from '@/utils/immutable_map';
import {type ById, byId, groupBy} from '@/utils/records';
import {cleanUpPosts, findUnsentPosts, getLastChannelForTeam, pickFilesOfPosts} from './kept_posts';
import {getPostExpiry} from './retention';

/**
 * Returns a smaller state for the device. It has the newest posts of the channels that the user visited last, the newest
 * threads, search results, and saved and unsent posts. Drops expired posts once a day, and all sent replies if threads
 * are collapsed. Marks posts that are being sent as failed, and removes the line above the new posts of the current channel
 * if the user has seen them all. `keepCurrent` leaves both out, and keeps all posts of the current channel and all threads
 * of the current team.
 */
export function cleanUpState(state: GlobalState, keepCurrent = false): GlobalState {
    const {entities, views} = state;
    const {selectedPostId, currentFocusedPostId} = entities.posts;
    const {isExpired, general} = getPostExpiry(state);
    const {posts, files, threads} = cleanUpPosts(state, {isExpired, keepCurrent});
    const isLineKept = keepCurrent || Boolean(views.channel.unreadMessageCount[entities.channels.currentChannelId]);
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
            channel: isLineKept ? views.channel : {...views.channel, lastChannelViewTime: {}},
            team: {...views.team, lastChannelForTeam: getLastChannelForTeam(state)},
            root: {...views.root, hydrationComplete: views.root.hydrationComplete || !state._persist},
        },
        _persist: {rehydrated: true},
    };
}

/** Cleans up the state. If that fails, sends the error to the crash reporter and returns the state unchanged. */
export function tryCleanUpState(state: GlobalState, store: Pick<AppStore, 'getState'>): GlobalState {
    try {
        return cleanUpState(state);
    } catch (error) {
        captureException(error, LOGGER_SCRIPT_WARNING, store);
        return state;
    }
}

/** Returns the posts that were not sent, and those of the given thread, with their files and authors. */
function pickPosts({posts, files}: GlobalState['entities'], threadId: string) {
    const ofThread = findPosts(posts.posts, [threadId, ...(posts.postsInThread.get(threadId) ?? [])]);
    const kept = new Map([...ofThread, ...findUnsentPosts(posts.posts)].map(post => [post.id, post]));
    const threads = groupBy(
        [...kept.values()].filter(post => post.root_id),
        post => post.root_id,
    );
    return {
        authorIds: [...kept.values()].map(post => post.user_id),
        posts: {
            posts: immutableMap(kept),
            pendingPostIds: posts.pendingPostIds,
            postsInThread: immutableMap(new Map([...threads].map(([id, replies]) => [id, replies.map(byId)]))),
        },
        files: pickFilesOfPosts(files, kept),
    };
}

const pick = <V>(map: ById<V>, ...keys: (string | undefined)[]): ById<V> =>
    Object.fromEntries(Object.entries(map).filter(([id]) => keys.includes(id)));

/**
 * Returns the state for a restart of the app without reloading the page. Keeps the signed-in user with their
 * preferences, the current team, the server's configuration, drafts, unsent posts and other data that exists only on
 * this device, a joined call, logged errors, and the state of the device and the connection. With `keepChannel`, also
 * keeps the current channel, without its posts, the open thread, and which channels were viewed last.
 */
export function getStateForReset(initial: GlobalState, state: GlobalState, keepChannel = false): GlobalState {
    const {general, users, teams, channels, preferences, search, calls} = state.entities;
    const {currentUserId} = users;
    const {currentTeamId} = teams;
    const currentChannelId = keepChannel ? channels.currentChannelId : '';
    const selectedPostId = keepChannel ? state.entities.posts.selectedPostId : '';
    const {posts, files, authorIds} = pickPosts(state.entities, selectedPostId);
    // A direct channel has the name of the teammate.
    const teammateId = getUserIdFromChannelName(currentUserId, channels.channels[currentChannelId]?.name ?? '');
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
                profiles: immutableMap(users.profiles.pick(new Set([currentUserId, teammateId, ...authorIds]))),
            },
            teams: {
                ...initial.entities.teams,
                currentTeamId,
                teams: pick(teams.teams, currentTeamId),
                myMembers: pick(teams.myMembers, currentTeamId),
            },
            channels: {
                // Without a membership, an open thread that loses its posts doesn't take itself for deleted.
                ...initial.entities.channels,
                currentChannelId,
                // The thread can belong to another channel.
                channels: pick(channels.channels, currentChannelId, posts.posts.get(selectedPostId)?.channel_id),
                manuallyUnread: pick(channels.manuallyUnread, currentChannelId),
            },
            preferences,
            // The user stays in a joined call.
            calls,
            posts: {...initial.entities.posts, ...posts, selectedPostId},
            files: {...initial.entities.files, ...files},
            search: {...initial.entities.search, recent: search.recent},
        },
        errors: state.errors,
        views: {
            ...initial.views,
            // Drafts, recent emoji and the like are stored only on this device.
            channel: {...initial.views.channel, drafts: state.views.channel.drafts},
            thread: state.views.thread,
            team: keepChannel ? state.views.team : initial.views.team,
            formTexts: state.views.formTexts,
            announcement: state.views.announcement,
            recentEmojis: state.views.recentEmojis,
            selectServer: state.views.selectServer,
            root: {...initial.views.root, hydrationComplete: true, deepLinkURL: state.views.root.deepLinkURL},
        },
        // The websocket stays connected.
        websocket: state.websocket,
        requests: {
            ...initial.requests,
            general: {...initial.requests.general, websocket: state.requests.general.websocket},
        },
        _persist: {rehydrated: true},
    };
}
