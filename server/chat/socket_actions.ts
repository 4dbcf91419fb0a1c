/*
 * Runs the actions that clients send over their websocket, looked up by name in one table. Each
 * action gets the chat, the sender's event stream and the sent fields, and returns data for the
 * answer or `undefined`. Refusals are thrown as errors. The acting user is taken from the stream,
 * never from the fields, so a client can't name another user as the sender.
 */
import type {Chat} from './chat';
import {ApiError, forbidden} from './errors';
import type {EventStream} from './event_stream';
import {type Fields, textField} from './http';
import {answerOffer, joinCall, setUnmuted} from './rules/calls';
import {getChannel} from './rules/channels/channel_access';
import {getVisibleStatuses} from './rules/users/statuses';
import {getUser} from './rules/users/users';

type SocketAction = (chat: Chat, caller: EventStream, data: Fields) => Fields | undefined;

const createParamError = (name: string) =>
    new ApiError(400, 'api.websocket_handler.invalid_param.app_error', `Invalid ${name} parameter.`);

/**
 * Gives an object from user id to status, such as `{id1: 'away'}`. Users that `getVisibleStatuses`
 * leaves out have no entry.
 */
const getStatuses = (chat: Chat, {userId}: EventStream, userIds: Iterable<string>) =>
    Object.fromEntries(
        getVisibleStatuses(chat, getUser(chat, userId), userIds).map(({user_id, status}) => [user_id, status]),
    );

const actions: Record<string, SocketAction> = {
    /** The hub has authenticated the connection before. */
    authentication_challenge: () => undefined,
    user_typing(chat, {userId}, data) {
        const channel_id = textField(data, 'channel_id');
        const parent_id = textField(data, 'parent_id');
        // An unknown channel has no member map, so it is refused in the same way as a channel the
        // user isn't in.
        if (!chat.db.channelMembers.get(channel_id)?.has(userId)) {
            throw forbidden();
        }
        // The typing user is left out of the recipients.
        chat.hub.publish('typing', {parent_id, user_id: userId}, {channel_id, omit_users: {[userId]: true}});
        return undefined;
    },
    get_statuses: (chat, caller) => getStatuses(chat, caller, chat.db.statuses.keys()),
    get_statuses_by_ids(chat, caller, {user_ids}) {
        // One entry that isn't a string refuses the whole list. An empty list passes.
        if (!Array.isArray(user_ids) || !user_ids.every(id => typeof id === 'string')) {
            throw createParamError('user_ids');
        }
        return getStatuses(chat, caller, user_ids);
    },
    'custom_com.halvane.calls_join'(chat, caller, {channelID}) {
        joinCall(chat, caller, getUser(chat, caller.userId), getChannel(chat, String(channelID)));
        return undefined;
    },
    'custom_com.halvane.calls_sdp'(chat, caller, {data}) {
        answerOffer(chat, caller, data);
        return undefined;
    },
    /** The browser opens the media connection, so its candidates are not needed. */
    'custom_com.halvane.calls_ice': () => undefined,
    'custom_com.halvane.calls_mute'(chat, {id}) {
        // Muting belongs to the connection's id, not to the user's.
        setUnmuted(chat, id, false);
        return undefined;
    },
    'custom_com.halvane.calls_unmute'(chat, {id}) {
        setUnmuted(chat, id, true);
        return undefined;
    },
};

/**
 * Runs an action that a client has sent over its websocket. Returns the data for the answer, if there is any. Throws an
 * `ApiError` for unknown and refused actions.
 */
export function runSocketAction(chat: Chat, caller: EventStream, name: string, data: Fields): Fields | undefined {
    // A plain lookup would also find inherited names such as "constructor" and call them as
    // actions.
    if (!Object.hasOwn(actions, name)) {
        throw new ApiError(400, 'api.web_socket_router.bad_action.app_error', 'Unknown WebSocket action.');
    }
    return actions[name]?.(chat, caller, data);
}
