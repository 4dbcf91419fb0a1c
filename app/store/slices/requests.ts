import type {RequestState} from '@/model/requests';
import {RequestStatus} from '@/model/requests';
import type {RequestsState} from '@/store/state';
import type {Action, ActionType} from '../actions';
import {combineReducers, type NoData, type Reducer} from '../slice';

/** The three action types of a request. */
type Steps<Name extends string> = Record<`${Name}_REQUEST` | `${Name}_SUCCESS`, NoData> &
    Record<`${Name}_FAILURE`, {error: unknown}>;

export interface RequestActions
    extends Steps<
        | 'CHANNELS'
        | 'CREATE_CHANNEL'
        | 'UPDATE_CHANNEL'
        | 'GET_CHANNELS'
        | 'GET_ALL_CHANNELS'
        | 'SUPPORTED_TIMEZONES'
        | 'LOG_CLIENT_ERROR'
        | 'CREATE_POST'
        | 'EDIT_POST'
        | 'GET_POST_THREAD'
        | 'ROLES_BY_NAMES'
        | 'GET_TEAMS'
        | 'MY_TEAMS'
        | 'JOIN_TEAM'
        | 'LOGIN'
        | 'CHECK_MFA'
        | 'AUTOCOMPLETE_USERS'
        | 'UPDATE_ME'
        | 'SEARCH_FLAGGED_POSTS'
        | 'SEARCH_PINNED_POSTS'
    > {}

export const initialRequestState = (): RequestState => ({status: RequestStatus.NOT_STARTED, error: null});

const errorOf = (action: Action): unknown => ('error' in action ? action.error : undefined);

interface RequestTypes {
    request: ActionType;
    success: ActionType;
    failure: ActionType;
}

/** Updates the state of a request. Keeps the error of a failed attempt while the next one is running. */
export function handleRequest(
    {request, success, failure}: RequestTypes,
    state: RequestState,
    action: Action,
): RequestState {
    switch (action.type) {
        case request:
            return {...state, status: RequestStatus.STARTED};
        case success:
            return {status: RequestStatus.SUCCESS, error: null};
        case failure:
            return {status: RequestStatus.FAILURE, error: errorOf(action)};
        default:
            return state;
    }
}

/** Makes an error serializable: JSON leaves out an error's name and message. */
function plainError(error: unknown): unknown {
    if (!(error instanceof Error)) {
        return error;
    }
    return 'intl' in error ? {...error} : String(error);
}

/** Updates the state of an upload, which can also be cancelled. */
export function handleUploadFilesRequest(
    {cancel, ...types}: RequestTypes & {cancel: ActionType},
    state: RequestState,
    action: Action,
): RequestState {
    if (action.type === cancel) {
        return {status: RequestStatus.CANCELLED, error: null};
    }
    const next = handleRequest(types, state, action);
    return action.type === types.failure ? {...next, error: plainError(next.error)} : next;
}

type RequestName = ActionType extends infer Type ? (Type extends `${infer Name}_REQUEST` ? Name : never) : never;
/** Requests that have all three action types. */
type Tracked = {
    [Name in RequestName]: `${Name}_SUCCESS` | `${Name}_FAILURE` extends ActionType ? Name : never;
}[RequestName];

const requestTypes = (name: Tracked): RequestTypes => ({
    request: `${name}_REQUEST`,
    success: `${name}_SUCCESS`,
    failure: `${name}_FAILURE`,
});

/** The reducer of one request's state. The `reset` action sets it back to the initial state. */
function request(name: Tracked, reset?: ActionType): Reducer<RequestState> {
    const types = requestTypes(name);
    const reduce: Reducer<RequestState> = (state = initialRequestState(), action) =>
        action.type === reset ? initialRequestState() : handleRequest(types, state, action);
    reduce.handles = type => type === reset || Object.values(types).includes(type);
    return reduce;
}

const uploadFiles = {...requestTypes('UPLOAD_FILES'), cancel: 'UPLOAD_FILES_CANCEL'} as const;

/** The state of the last request of each kind. All of them are unused, except for `general.websocket`. */
export const requests = combineReducers<RequestsState>({
    channels: combineReducers<RequestsState['channels']>({
        getChannels: request('GET_CHANNELS'),
        getAllChannels: request('GET_ALL_CHANNELS'),
        myChannels: request('CHANNELS'),
        createChannel: request('CREATE_CHANNEL'),
        updateChannel: request('UPDATE_CHANNEL'),
    }),
    files: combineReducers<RequestsState['files']>({
        uploadFiles: (state = initialRequestState(), action) => handleUploadFilesRequest(uploadFiles, state, action),
    }),
    general: combineReducers<RequestsState['general']>({websocket: request('WEBSOCKET', 'WEBSOCKET_CLOSED')}),
    posts: combineReducers<RequestsState['posts']>({
        createPost: request('CREATE_POST', 'CREATE_POST_RESET_REQUEST'),
        editPost: request('EDIT_POST'),
        getPostThread: request('GET_POST_THREAD'),
    }),
    teams: combineReducers<RequestsState['teams']>({
        getTeams: request('GET_TEAMS'),
        getMyTeams: request('MY_TEAMS'),
        joinTeam: request('JOIN_TEAM'),
    }),
    users: combineReducers<RequestsState['users']>({
        checkMfa: request('CHECK_MFA'),
        login: request('LOGIN'),
        autocompleteUsers: request('AUTOCOMPLETE_USERS'),
        updateMe: request('UPDATE_ME'),
    }),
    search: combineReducers<RequestsState['search']>({
        flaggedPosts: request('SEARCH_FLAGGED_POSTS', 'REMOVE_SEARCH_POSTS'),
        pinnedPosts: request('SEARCH_PINNED_POSTS', 'REMOVE_SEARCH_POSTS'),
    }),
    roles: combineReducers<RequestsState['roles']>({getRolesByNames: request('ROLES_BY_NAMES')}),
});
