import type {LocalDataChanges} from './persistence/local_data';
import type {PersistedState} from './persistence/persisted_state';
import type {NoData} from './slice';
import type {AppsTypes} from './slices/apps';
import type {BotTypes} from './slices/bots';
import type {CallsTypes} from './slices/calls';
import type {ChannelCategoryTypes} from './slices/channel_categories';
import type {ChannelTypes} from './slices/channels';
import type {DeviceActions} from './slices/device';
import type {EmojiTypes} from './slices/emojis';
import type {ErrorTypes} from './slices/errors';
import type {FileTypes} from './slices/files';
import type {GeneralTypes} from './slices/general';
import type {GifTypes} from './slices/gifs';
import type {GroupTypes} from './slices/groups';
import type {IntegrationTypes} from './slices/integrations';
import type {PostTypes} from './slices/posts';
import type {PreferenceTypes} from './slices/preferences';
import type {RemoteClusterTypes} from './slices/remote_cluster';
import type {RequestActions} from './slices/requests';
import type {RoleTypes} from './slices/roles';
import type {SearchTypes} from './slices/search';
import type {TeamTypes} from './slices/teams';
import type {ThreadTypes} from './slices/threads';
import type {TypingActions} from './slices/typing';
import type {UserTypes} from './slices/users';
import type {ViewActions} from './slices/views';
import type {WebsocketActions} from './slices/websocket';
import type {GlobalState} from './state';

/** Actions that replace, restore or reset the whole state. */
export interface LifecycleActions {
    /** Replaces the whole state. Fields that `data` lacks get their initial values. */
    offline_store_purge: {data: {[Name in keyof GlobalState]?: Partial<GlobalState[Name]>}};
    /** The stored state is restored, so the app can open its first screen. Both actions do the same. */
    'app/REHYDRATED': NoData;
    store_hydration_complete: NoData;
    /** Creates the initial state: no slice handles this action, so each returns its initial value. */
    'persist/START': NoData;
    /** Restores the stored state, and then applies the actions that were dispatched before. */
    'persist/RESTORE': {payload?: PersistedState; delayedActions?: Array<Action | BatchedAction>};
    /** Data that exists only on this device, from the storage or from another tab. */
    RECEIVED_LOCAL_DATA: {data: LocalDataChanges};
}

/**
 * The payload of every action, by type. Each slice file declares its own actions, in a table such as `PostTypes`.
 * Several slices can handle the same action: a post that arrives also changes the thread that it belongs to.
 */
export interface ActionPayloads
    extends LifecycleActions,
        AppsTypes,
        BotTypes,
        CallsTypes,
        ChannelTypes,
        ChannelCategoryTypes,
        DeviceActions,
        EmojiTypes,
        ErrorTypes,
        FileTypes,
        GeneralTypes,
        GifTypes,
        GroupTypes,
        IntegrationTypes,
        PostTypes,
        PreferenceTypes,
        RemoteClusterTypes,
        RequestActions,
        RoleTypes,
        SearchTypes,
        TeamTypes,
        ThreadTypes,
        TypingActions,
        UserTypes,
        ViewActions,
        WebsocketActions {}

export type ActionType = keyof ActionPayloads;
export type ActionOf<T extends ActionType> = {type: T} & ActionPayloads[T];
export type Action = {[T in ActionType]: ActionOf<T>}[ActionType];

/** Several actions that the reducers apply in order, in one update of the store. */
export interface BatchedAction {
    type: string;
    meta: {
        batch: true;
        /** Whether subscribers may be notified later, together with the next changes. */
        canWait?: boolean;
    };
    payload: Action[];
}

export const DEFAULT_BATCH_NAME = 'BATCHING_REDUCER.BATCH';

/**
 * Combines actions into one, so that subscribers are notified once. With `canWait`, that may happen later, together
 * with the next changes.
 */
export function batchActions(payload: Action[], name = DEFAULT_BATCH_NAME, canWait = false): BatchedAction {
    return {type: name, meta: {batch: true, canWait}, payload};
}

export function isBatch(action: Action | BatchedAction): action is BatchedAction {
    return 'meta' in action && action.meta.batch;
}
