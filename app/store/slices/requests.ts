import type {RequestState} from '@/model/requests';
import {RequestStatus} from '@/model/requests';
import type {RequestsState} from '@/store/state';
import type {Action, ActionType} from '../actions';
import {type Bare, combine, type Reducer} from '../slice';

/** What tells of a request: that it began, was answered, or failed. */
type Steps<Name extends string> = Record<`${Name}_REQUEST` | `${Name}_SUCCESS`, Bare> &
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
    > {}

export const initialRequestState = (): RequestState => ({status: RequestStatus.NOT_STARTED, error: null});

const errorOf = (action: Action): unknown => ('error' in action ? action.error : undefined);

/** An earlier failure's error stays readable while the next attempt runs. */
export function handleRequest(
    request: ActionType,
    success: ActionType,
    failure: ActionType,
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

/** An error object says nothing when it is written as JSON; its fields or its text do. */
function plainError(error: unknown): unknown {
    if (!(error instanceof Error)) {
        return error;
    }
    return 'intl' in error ? {...error} : String(error);
}

export function handleUploadFilesRequest(
    request: ActionType,
    success: ActionType,
    failure: ActionType,
    cancel: ActionType,
    state: RequestState,
    action: Action,
): RequestState {
    if (action.type === cancel) {
        return {status: RequestStatus.CANCELLED, error: null};
    }
    const next = handleRequest(request, success, failure, state, action);
    return action.type === failure ? {...next, error: plainError(next.error)} : next;
}

type RequestName = ActionType extends infer Type ? (Type extends `${infer Name}_REQUEST` ? Name : never) : never;
/** Requests whose three steps all have an action. */
type Tracked = {
    [Name in RequestName]: `${Name}_SUCCESS` | `${Name}_FAILURE` extends ActionType ? Name : never;
}[RequestName];

/** Follows one request; `reset` forgets how it went. */
function request(name: Tracked, reset?: ActionType): Reducer<RequestState> {
    const steps: [ActionType, ActionType, ActionType] = [`${name}_REQUEST`, `${name}_SUCCESS`, `${name}_FAILURE`];
    const follow: Reducer<RequestState> = (state = initialRequestState(), action) =>
        action.type === reset ? initialRequestState() : handleRequest(...steps, state, action);
    follow.answers = type => type === reset || steps.includes(type);
    return follow;
}

export const requests = combine<RequestsState>({
    channels: combine<RequestsState['channels']>({
        getChannels: request('GET_CHANNELS'),
        getAllChannels: request('GET_ALL_CHANNELS'),
        myChannels: request('CHANNELS'),
        createChannel: request('CREATE_CHANNEL'),
        updateChannel: request('UPDATE_CHANNEL'),
    }),
    files: combine<RequestsState['files']>({
        uploadFiles: (state = initialRequestState(), action) =>
            handleUploadFilesRequest(
                'UPLOAD_FILES_REQUEST',
                'UPLOAD_FILES_SUCCESS',
                'UPLOAD_FILES_FAILURE',
                'UPLOAD_FILES_CANCEL',
                state,
                action,
            ),
    }),
    general: combine<RequestsState['general']>({websocket: request('WEBSOCKET', 'WEBSOCKET_CLOSED')}),
    posts: combine<RequestsState['posts']>({
        createPost: request('CREATE_POST', 'CREATE_POST_RESET_REQUEST'),
        editPost: request('EDIT_POST'),
        getPostThread: request('GET_POST_THREAD'),
    }),
    teams: combine<RequestsState['teams']>({
        getTeams: request('GET_TEAMS'),
        getMyTeams: request('MY_TEAMS'),
        joinTeam: request('JOIN_TEAM'),
    }),
    users: combine<RequestsState['users']>({
        checkMfa: request('CHECK_MFA'),
        login: request('LOGIN'),
        autocompleteUsers: request('AUTOCOMPLETE_USERS'),
        updateMe: request('UPDATE_ME'),
    }),
    roles: combine<RequestsState['roles']>({getRolesByNames: request('ROLES_BY_NAMES')}),
});
