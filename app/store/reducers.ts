/*
 * Builds the reducer for the whole state in three layers. `createReducer` merges maps of slices
 * and unfolds batches, `reduceAll` then derives the team unread counts by comparing the entities
 * before and after, and `rootReducer` swaps in other state first when an action purges or restores
 * everything. The initial state comes from running `reduceAll` on undefined, so it needs the
 * slices above it to be combined already.
 */
import {type Action, type BatchedAction, isBatch} from './actions';
import {revive} from './persistence/revive';
import {combineReducers, type Reducer, slice} from './slice';
import {app} from './slices/app';
import {apps} from './slices/apps';
import {bots} from './slices/bots';
import {calls} from './slices/calls';
import {channelCategories} from './slices/channel_categories';
import {channels} from './slices/channels';
import {device} from './slices/device';
import {emojis} from './slices/emojis';
import {errors} from './slices/errors';
import {files} from './slices/files';
import {general} from './slices/general';
import {gifs} from './slices/gifs';
import {groups} from './slices/groups';
import {integrations} from './slices/integrations';
import {posts} from './slices/posts';
import {preferences} from './slices/preferences';
import {remoteCluster} from './slices/remote_cluster';
import {requests} from './slices/requests';
import {roles} from './slices/roles';
import {search} from './slices/search';
import {teams} from './slices/teams';
import {saveTeamUnreads} from './slices/teams/team_unread_counts';
import {threads} from './slices/threads';
import {typing} from './slices/typing';
import {users} from './slices/users';
import {views} from './slices/views';
import {websocket} from './slices/websocket';
import type {EntitiesState, GlobalState} from './state';

type Slices = {[Name in keyof GlobalState]-?: Reducer<GlobalState[Name]>};
type StateReducer = (state: GlobalState | undefined, action: Action | BatchedAction) => GlobalState;

const entities = combineReducers<EntitiesState>({
    general,
    users,
    teams,
    channels,
    posts,
    files,
    preferences,
    typing,
    integrations,
    emojis,
    gifs,
    search,
    roles,
    groups,
    bots,
    channelCategories,
    threads,
    remoteCluster,
    apps,
    calls,
});

const serverSlices = {
    entities,
    errors,
    requests,
    websocket,
};

const appSlices = {
    app,
    device,
    views,
    _persist: slice<GlobalState['_persist']>({rehydrated: false}, {'persist/RESTORE': () => ({rehydrated: true})}),
};

/** Combines slices into one reducer, which also applies the actions of a batch. */
export function createReducer(...maps: Array<Partial<Slices>>): StateReducer {
    // If two maps have the same key, the later map wins.
    const combined = combineReducers<GlobalState>(Object.assign({}, ...maps));
    // `defaultState` is declared further down and is read only when a batch meets an undefined
    // state. The call that computes it passes a plain action, so it never reads the constant too
    // early.
    return (state, action) =>
        isBatch(action) ? action.payload.reduce(combined, state ?? defaultState) : combined(state, action);
}

const reduceWithSlices = createReducer(serverSlices, appSlices);

/** Also updates unread counts, which depend on several slices, once for a whole batch. */
const reduceAll: StateReducer = (state, action) => {
    const next = reduceWithSlices(state, action);
    const entities = saveTeamUnreads(state?.entities, next.entities);
    // Returns `next` itself if the counts did not change, so that no new root object is made
    // without need.
    return entities === next.entities ? next : {...next, entities};
};

/** The initial values of all slices. */
export const defaultState = reduceAll(undefined, {type: 'persist/START'});

/** The reducer of the whole state. Also handles the actions that replace or restore all of it. */
export const rootReducer: StateReducer = (state = defaultState, action) => {
    // A purge inside a batch does not get here and reaches only the slices. `_persist` is carried
    // over from the current state, so replacing the rest does not reset `rehydrated`.
    if (!isBatch(action) && action.type === 'offline_store_purge') {
        return reduceAll({...revive(defaultState, action.data), _persist: state._persist}, action);
    }
    if (!isBatch(action) && action.type === 'persist/RESTORE') {
        // The payload replaces whole top-level keys, and keys it lacks keep their current values.
        // The delayed actions run afterwards, in order, on the restored state. They go through
        // `rootReducer`, so batches and purges among them work too.
        const {payload, delayedActions = []} = action;
        return delayedActions.reduce(rootReducer, reduceAll({...state, ...payload}, action));
    }
    return reduceAll(state, action);
};
