/*
 * Turns messages from the server into store changes. They enter through `handleEvent`, which
 * queues them by channel, and the first message's event name selects an entry in the table of
 * handlers. A handler yields one list that may mix plain actions with thunks: the plain ones reach
 * the store together in a single batch, and the thunks are started after it. An error on the way
 * is logged and returned as a result instead of being thrown at the queue.
 */
import {runInQueue} from '@/actions/run_in_queue';
import {logError} from '@/actions/server/errors';
import type {AsyncAction} from '@/actions/server_call';
import type {ServerMessage} from '@/client/server_message';
import {type Action, batchActions} from '@/store/actions';
import {isCallsFeatureEnabled} from '@/store/selectors/calls';
import {getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {handleUserTypingEvent} from '../typing';
import * as categories from './category_events';
import * as channels from './channel_events';
import {type EventHandler, type EventName, type EventOf, type NewPostData, parseEvent} from './event_types';
import * as posts from './post_events';
import * as preferences from './preference_events';
import * as reactions from './reaction_events';
import * as roles from './role_events';
import * as server from './server_events';
import * as teams from './team_events';
import * as threads from './thread_events';
import * as users from './user_events';

/** The handler of each event, and the name of the batch that its plain actions are dispatched in. */
export const eventHandlers: {[Name in EventName]: [handler: EventHandler<Name>, batchName?: string]} = {
    hello: [server.handleHelloEvent],
    typing: [handleUserTypingEvent],

    posted: [posts.handleNewPostEvent, 'BATCH_WS_NEW_POST'],
    ephemeral_message: [posts.handleNewPostEvent, 'BATCH_WS_NEW_POST'],
    post_edited: [posts.handlePostEdited, 'BATCH_WS_POST_EDITED'],
    post_deleted: [posts.handlePostDeleted],
    post_unread: [posts.handlePostUnread],
    reaction_added: [reactions.handleReactionAddedEvent],
    reaction_removed: [reactions.handleReactionRemovedEvent],
    emoji_added: [reactions.handleAddEmoji],

    thread_updated: [threads.handleThreadUpdated],
    thread_read_changed: [threads.handleThreadReadChanged],
    thread_follow_changed: [threads.handleThreadFollowChanged],

    channel_created: [channels.handleChannelCreatedEvent, 'BATCH_WS_CHANNEL_CREATED'],
    channel_deleted: [channels.handleChannelDeletedEvent, 'BATCH_WS_CHANNEL_ARCHIVED'],
    channel_restored: [channels.handleChannelUnarchiveEvent, 'BATCH_WS_CHANNEL_UNARCHIVED'],
    channel_updated: [channels.handleChannelUpdatedEvent],
    channel_converted: [channels.handleChannelConvertedEvent],
    channel_viewed: [channels.handleChannelViewedEvent],
    channel_member_updated: [channels.handleChannelMemberUpdatedEvent, 'BATCH_WS_CHANNEL_MEMBER_UPDATE'],
    channel_scheme_updated: [channels.handleChannelSchemeUpdatedEvent, 'BATCH_WS_SCHEME_UPDATE'],
    direct_added: [channels.handleDirectAddedEvent, 'BATCH_WS_DM_ADDED'],

    added_to_team: [teams.handleTeamAddedEvent, 'BATCH_WS_TEAM_ADDED'],
    leave_team: [teams.handleLeaveTeamEvent, 'BATCH_WS_LEAVE_TEAM'],
    update_team: [teams.handleUpdateTeamEvent],
    memberrole_updated: [teams.handleUpdateMemberRoleEvent],

    user_added: [users.handleUserAddedEvent, 'BATCH_WS_USER_ADDED'],
    user_removed: [users.handleUserRemovedEvent, 'BATCH_WS_USER_REMOVED'],
    user_updated: [users.handleUserUpdatedEvent],
    user_role_updated: [users.handleUserRoleUpdated],
    status_change: [users.handleStatusChangedEvent],
    role_added: [roles.handleRoleAddedEvent],
    role_removed: [roles.handleRoleRemovedEvent],
    role_updated: [roles.handleRoleUpdatedEvent],

    preference_changed: [preferences.handlePreferenceChangedEvent, 'BATCH_WS_PREFERENCE_CHANGED'],
    preferences_changed: [preferences.handlePreferencesChangedEvent, 'BATCH_WS_PREFERENCES_CHANGED'],
    preferences_deleted: [preferences.handlePreferencesDeletedEvent],
    sidebar_category_created: [categories.handleSidebarCategoryCreated],
    sidebar_category_updated: [categories.handleSidebarCategoryUpdated],
    sidebar_category_deleted: [categories.handleSidebarCategoryDeleted],
    sidebar_category_order_updated: [categories.handleSidebarCategoryOrderUpdated],

    config_changed: [server.handleConfigChangedEvent],
    open_dialog: [server.handleOpenDialogEvent],
    received_group: [server.handleGroupUpdatedEvent],
    'custom_com.halvane.apps_refresh_bindings': [server.handleRefreshAppsBindings],
};

/** The prefix of all events about calls. */
const CALL_EVENT_PREFIX = 'custom_com.halvane.calls_';

/**
 * Looks at own keys only, so that an event named like an inherited property, such as `toString`,
 * isn't taken for an entry of the table.
 */
const isEventName = (name = ''): name is EventName => Object.hasOwn(eventHandlers, name);

const isPlain = (action: Action | Thunk<unknown>): action is Action => typeof action !== 'function';

/** Logs an error, so that one failed thunk doesn't stop the others. */
const runSafely =
    (thunk: Thunk<unknown>): Thunk<Promise<void>> =>
    async dispatch => {
        // Without the `await`, the rejection of an asynchronous thunk would get past this `catch`.
        try {
            await dispatch(thunk);
        } catch (error) {
            dispatch(logError(error));
        }
    };

/** Logs and skips posts that can't be parsed. */
const parsePosts =
    (messages: ServerMessage[]): Thunk<NewPostData[]> =>
    dispatch =>
        messages.flatMap(message => {
            // The `try` is inside the loop, so an unreadable message costs only itself: of three
            // messages with a bad second one, the first and third are returned, in their order.
            try {
                // The cast relies on the caller: several messages may be passed together only if
                // all of them are new posts.
                return [(parseEvent(message) as EventOf<'posted'>).data];
            } catch (error) {
                dispatch(logError(error));
                return [];
            }
        });

/**
 * The first message stands for the whole group: its error, event name and batch name are the ones
 * used. Without any message, the default has no event, so nothing is dispatched. Errors are left
 * to `handleSafely`.
 */
const runHandler =
    ([message = {}, ...morePosts]: ServerMessage[]): AsyncAction =>
    async (dispatch, getState, services) => {
        // An error sent in place of an event takes the same path as a failing handler.
        if (message.error) {
            throw message.error;
        }
        // Events with this prefix have no entry in the table, so after this step they end at the
        // next check. While calls are disabled, their code isn't even loaded.
        if (message.event?.startsWith(CALL_EVENT_PREFIX) && isCallsFeatureEnabled(getState())) {
            // Loaded with the first call.
            const {handleCallEvent} = await import('@/calls/call_events');
            dispatch(handleCallEvent(message));
        }
        // An event without a handler counts as handled, not as an error.
        if (!isEventName(message.event)) {
            return {data: true};
        }
        // For a group, only the batch name is used from the entry: three `posted` messages become
        // one call of `handleNewPosts` and one batch.
        const [handle, batchName] = eventHandlers[message.event];
        const handled = morePosts.length
            ? posts.handleNewPosts(dispatch(parsePosts([message, ...morePosts])))
            : handle(parseEvent(message));
        // A handler returns its list, a promise of it, or a thunk that gives either. The thunk is
        // called directly, with the arguments that this one received.
        const result = typeof handled === 'function' ? handled(dispatch, getState, services) : handled;
        // `await` only a promise: otherwise the store could change between the handler and the batch.
        const actions = result instanceof Promise ? await result : result;
        // Both kinds keep their relative order: from A, thunk 1, B, thunk 2, the batch is A, B,
        // and then thunk 1 and thunk 2 start.
        const batch = actions.filter(isPlain);
        if (batch.length) {
            dispatch(batchActions(batch, batchName, true));
        }
        // Thunks come after the batch so that they read the updated state, even those listed
        // before a plain action. They aren't awaited, so a slow request doesn't delay the result.
        for (const action of actions) {
            if (!isPlain(action)) {
                dispatch(runSafely(action));
            }
        }
        return {data: true};
    };

const handleSafely =
    (messages: ServerMessage[]): AsyncAction =>
    async dispatch => {
        try {
            // The `await` keeps a rejection inside this `try`. If a group fails, each message is
            // run again alone, and only those that fail again are logged. A single message is
            // never retried, which ends the recursion.
            return await dispatch(runHandler(messages));
        } catch (error) {
            if (messages.length > 1) {
                // Handles each post separately, because one of them is invalid.
                await Promise.all(messages.map(message => dispatch(handleSafely([message]))));
            } else {
                dispatch(logError(error));
            }
            return {error};
        }
    };

/**
 * An empty id counts as missing, so `channelOf` goes on to the next source.
 */
const isId = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** The channel that an event is about. Some events about threads only name the thread. */
function channelOf([{broadcast, data} = {}]: ServerMessage[], state: GlobalState): string {
    // The message hasn't been parsed yet, so its fields are checked here before use.
    const threadId = data?.thread_id;
    const channelId = isId(threadId) ? getPost(state, threadId)?.channel_id : undefined;
    // The broadcast takes precedence over the data, and the thread's post comes last. Events
    // without a known channel share one key, and thus one queue.
    return [broadcast?.channel_id, data?.channel_id, channelId].find(isId) ?? '';
}

/**
 * Handles an event, or several new posts of one channel. Events about the same channel are handled one after another: a
 * post must be in the store before it can be deleted.
 */
export const handleEvent =
    (...messages: ServerMessage[]): AsyncAction =>
    (dispatch, getState) => {
        const channelId = channelOf(messages, getState());
        return dispatch(runInQueue(`events of ${channelId}`, handleSafely(messages)));
    };
