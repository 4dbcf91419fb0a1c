/*
 * Turns frames from the server into changes of the store. handleEvent finds the channel that the
 * frames concern and queues the work under that channel's key, and answerSafely logs what is
 * thrown on the way and gives it back as a result. In between, answer looks up the handler by
 * event name, lets it work out the consequences from the event and the state, and sorts them:
 * plain records go into the store as one batch, then the thunks are started. Several frames at
 * once are read as new posts and handled together.
 */
import {inTurn} from '@/actions/in_turn';
import {logError} from '@/actions/server/errors';
import type {AsyncAction} from '@/actions/server_call';
import {type Action, batchActions} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import * as categories from './category_events';
import * as channels from './channel_events';
import {type EventHandler, type EventName, type EventOf, type NewPostData, readEvent} from './events';
import * as posts from './post_events';
import * as preferences from './preference_events';
import * as reactions from './reaction_events';
import * as roles from './role_events';
import * as server from './server_events';
import type {Frame} from './server_frame';
import * as teams from './team_events';
import * as threads from './thread_events';
import {handleUserTypingEvent} from './typing';
import * as users from './user_events';

/** Who answers each event, and under which name its records go into the store. */
export const handlers: {[Name in EventName]: [handler: EventHandler<Name>, batchName?: string]} = {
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

/**
 * Looks at own keys alone: with the in operator, an event called 'toString' would pass and then
 * fail when its table entry is taken apart. A frame that names no event is not in the table
 * either.
 */
const isEventName = (name = ''): name is EventName => Object.hasOwn(handlers, name);

/**
 * Thunks are functions and records are plain objects, so the type alone tells them apart.
 */
const isRecord = (consequence: Action | Thunk<unknown>): consequence is Action => typeof consequence !== 'function';

/** What cannot be done for want of what the event lacks must not keep the rest from being done. */
const attempt =
    (step: Thunk<unknown>): Thunk<Promise<void>> =>
    async dispatch => {
        try {
            // The await brings a rejected promise into this catch as well as a direct throw.
            // Without it, a step that fails later would leave an unhandled rejection.
            await dispatch(step);
        } catch (error) {
            dispatch(logError(error));
        }
    };

/** One that can't be read must not take the others with it. */
const readPosts =
    (frames: Frame[]): Thunk<NewPostData[]> =>
    dispatch =>
        frames.flatMap(frame => {
            try {
                // The cast holds because gatherFrames puts several frames together only when their
                // event is 'posted'. Another caller that passes several frames must keep to that.
                return [(readEvent(frame) as EventOf<'posted'>).data];
            } catch (error) {
                dispatch(logError(error));
                // flatMap drops an empty list, so of three frames with one unreadable, two posts
                // go on in their old order.
                return [];
            }
        });

/**
 * The first frame picks the handler and the batch name for the whole group. When called without
 * frames, the default gives a frame with no event, which ends below as an unknown one.
 */
const answer =
    ([frame = {}, ...following]: Frame[]): AsyncAction =>
    async (dispatch, getState, services) => {
        // A frame can carry an error in place of an event. Thrown here, it ends up in the log
        // through answerSafely, like a failure of a handler.
        if (frame.error) {
            throw frame.error;
        }
        // An event that the table does not know counts as answered, so a server that sends more
        // kinds of events causes no errors.
        if (!isEventName(frame.event)) {
            return {data: true};
        }
        const [handle, batchName] = handlers[frame.event];
        // A lone post takes the way of the table, and only two or more go the common way. With
        // three frames, following holds two, and the first is put back in front of them before
        // reading.
        const result = following.length
            ? posts.handleNewPosts(dispatch(readPosts([frame, ...following])))
            : handle(readEvent(frame));
        // Handlers come in two forms: handlePostEdited gives its list at once, while
        // handlePostDeleted gives a function that needs the state first. Only the second form is
        // called here.
        const found = typeof result === 'function' ? result(dispatch, getState, services) : result;
        // Without a need to wait, nothing may change between the look at the store and its update.
        const consequences = found instanceof Promise ? await found : found;
        const records = consequences.filter(isRecord);
        // A handler may find nothing to record, as handlePostUnread does for a channel that is
        // manually unread. Then no batch is sent.
        if (records.length) {
            // Records go in before any thunk starts, whatever their order in the list. After a new
            // post, for example, stop_typing is already in the store when showConversation runs.
            dispatch(batchActions(records, batchName, true));
        }
        for (const step of consequences) {
            if (!isRecord(step)) {
                // Steps start in the order of the list but are not awaited, so a slow request does
                // not hold up the next event of the channel. A step must therefore not count on an
                // earlier one having finished.
                dispatch(attempt(step));
            }
        }
        return {data: true};
    };

/** What cannot be read must not keep the next event from being heard. */
const answerSafely =
    (frames: Frame[]): AsyncAction =>
    async dispatch => {
        try {
            // The await matters here: a promise returned as it is would reject outside this try,
            // and the error would reach the caller instead of the log.
            return await dispatch(answer(frames));
        } catch (error) {
            dispatch(logError(error));
            return {error};
        }
    };

/** Not every event about a thread names its channel. */
const channelOf = ([{broadcast, data} = {}]: Frame[], state: GlobalState): unknown =>
    broadcast?.channel_id || data?.channel_id || getPost(state, String(data?.thread_id))?.channel_id || '';

/**
 * Lets an event of the server change the store, or several new posts of one channel. Events about the same channel wait
 * for one another, as each builds on those before it: a post must be there before it can be deleted.
 */
export const handleEvent =
    (...frames: Frame[]): AsyncAction =>
    (dispatch, getState) => {
        // The channel is looked up when the frames arrive, not when their turn comes, and the
        // first frame speaks for the group. Events for which no channel is found share one key, so
        // they wait for one another too.
        const channelId = channelOf(frames, getState());
        return dispatch(inTurn(`events of ${channelId}`, answerSafely(frames)));
    };
