import {type Action, type BatchedAction, isBatch} from './actions';
import {revive} from './persistence/revive';
import {combine, type Reducer, slice} from './slice';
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
import {saveTeamUnreads} from './slices/teams/channel_unreads';
import {threads} from './slices/threads';
import {typing} from './slices/typing';
import {users} from './slices/users';
import {views} from './slices/views';
import {websocket} from './slices/websocket';
import type {EntitiesState, GlobalState} from './state';

type Slices = {[Name in keyof GlobalState]-?: Reducer<GlobalState[Name]>};
type TreeReducer = (state: GlobalState | undefined, action: Action | BatchedAction) => GlobalState;

const entities = combine<EntitiesState>({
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

/** Puts slices side by side. The actions of a batch are applied in order, and seen from outside as one change. */
export function createReducer(...maps: Array<Partial<Slices>>): TreeReducer {
    const combined = combine<GlobalState>(Object.assign({}, ...maps));
    return (state, action) =>
        isBatch(action) ? action.payload.reduce(combined, state ?? blankTree) : combined(state, action);
}

const applySlices = createReducer(serverSlices, appSlices);

/** What follows from several slices is worked out once for all that a batch changes in them. */
const reduceSlices: TreeReducer = (state, action) => {
    const next = applySlices(state, action);
    const entities = saveTeamUnreads(state?.entities, next.entities);
    return entities === next.entities ? next : {...next, entities};
};

/** Every slice as it begins. */
export const blankTree = reduceSlices(undefined, {type: 'persist/START'});

export const rootReducer: TreeReducer = (state = blankTree, action) => {
    if (!isBatch(action) && action.type === 'offline_store_purge') {
        return reduceSlices({...revive(blankTree, action.data), _persist: state._persist}, action);
    }
    if (!isBatch(action) && action.type === 'persist/RESTORE') {
        const {payload, held = []} = action;
        return held.reduce(rootReducer, reduceSlices({...state, ...payload}, action));
    }
    return reduceSlices(state, action);
};
