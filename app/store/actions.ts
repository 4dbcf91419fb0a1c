import type {PersistedTree} from './persistence/document';
import type {LocalDataChanges} from './persistence/local_data';
import type {Bare} from './slice';
import type {AppActions} from './slices/apps';
import type {BotActions} from './slices/bots';
import type {CallActions} from './slices/calls';
import type {ChannelCategoryActions} from './slices/channel_categories';
import type {ChannelActions} from './slices/channels';
import type {DeviceActions} from './slices/device';
import type {EmojiActions} from './slices/emojis';
import type {ErrorActions} from './slices/errors';
import type {FileActions} from './slices/files';
import type {GeneralActions} from './slices/general';
import type {GifActions} from './slices/gifs';
import type {GroupActions} from './slices/groups';
import type {IntegrationActions} from './slices/integrations';
import type {PostActions} from './slices/posts';
import type {PreferenceActions} from './slices/preferences';
import type {RemoteClusterActions} from './slices/remote_cluster';
import type {RequestActions} from './slices/requests';
import type {RoleActions} from './slices/roles';
import type {SearchActions} from './slices/search';
import type {TeamActions} from './slices/teams';
import type {ThreadActions} from './slices/threads';
import type {TypingActions} from './slices/typing';
import type {UserActions} from './slices/users';
import type {ViewActions} from './slices/views';
import type {WebsocketActions} from './slices/websocket';
import type {GlobalState} from './state';

/** The store's own steps. */
export interface LifecycleActions {
    /** Replaces the whole tree; what the given one lacks begins anew. */
    offline_store_purge: {data: {[Name in keyof GlobalState]?: Partial<GlobalState[Name]>}};
    'app/REHYDRATED': Bare;
    store_hydration_complete: Bare;
    /** The tree begins: no slice handles it, so each answers with its initial value. */
    'persist/START': Bare;
    /** Carries the stored tree, and the actions that had to wait for it. */
    'persist/RESTORE': {payload?: PersistedTree; held?: Array<Action | BatchedAction>};
    /** Carries data that exists only on this device, from the storage or from another window. */
    RECEIVED_LOCAL_DATA: {data: LocalDataChanges};
}

/**
 * Every action there is: its type and what it carries, which stands beside the slice that it changes first. An action
 * type is the string itself, so that a name that two slices share is one action.
 */
export interface ActionPayloads
    extends LifecycleActions,
        AppActions,
        BotActions,
        CallActions,
        ChannelActions,
        ChannelCategoryActions,
        DeviceActions,
        EmojiActions,
        ErrorActions,
        FileActions,
        GeneralActions,
        GifActions,
        GroupActions,
        IntegrationActions,
        PostActions,
        PreferenceActions,
        RemoteClusterActions,
        RequestActions,
        RoleActions,
        SearchActions,
        TeamActions,
        ThreadActions,
        TypingActions,
        UserActions,
        ViewActions,
        WebsocketActions {}

export type ActionType = keyof ActionPayloads;
export type ActionOf<T extends ActionType> = {type: T} & ActionPayloads[T];
export type Action = {[T in ActionType]: ActionOf<T>}[ActionType];

/** Several actions that the reducers apply in order, in one store update. */
export interface BatchedAction {
    type: string;
    meta: {
        batch: true;
        /** Subscribers may be notified a little later, together with the next changes. */
        canWait?: boolean;
    };
    payload: Action[];
}

export const DEFAULT_BATCH = 'BATCHING_REDUCER.BATCH';

export function batchActions(payload: Action[], name = DEFAULT_BATCH, canWait = false): BatchedAction {
    return {type: name, meta: {batch: true, canWait}, payload};
}

export function isBatch(action: Action | BatchedAction): action is BatchedAction {
    return 'meta' in action && action.meta.batch;
}
