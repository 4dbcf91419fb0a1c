import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError} from '../errors';
import {getMember} from './channels/channel_access';
import {createPost, editPost} from './posts/posts';

/** A running voice call. Who takes part does so through a connection, and leaves with it. */
export interface Call {
    start_at: number;
    /** The message that tells of the call. */
    post: PostRecord;
    /** Connection id to who speaks there. */
    participants: Map<string, {userId: string; unmuted: boolean}>;
}

const publish = (chat: Chat, name: string, data: Record<string, unknown>, channel_id: string): void =>
    chat.hub.publish(`custom_com.halvane.calls_${name}`, data, {channel_id});

function startCall(chat: Chat, user: UserRow, channel: ChannelRecord): Call {
    const start_at = chat.now();
    const draft = {channel_id: channel.id, message: '', type: 'custom_calls', props: {start_at}};
    const call = {start_at, post: createPost(chat, user, draft), participants: new Map()};
    chat.db.calls.set(channel.id, call);
    publish(chat, 'call_start', {channelID: channel.id, start_at, thread_id: call.post.id}, channel.id);
    return call;
}

export function joinCall(chat: Chat, connectionId: string, user: UserRow, channel: ChannelRecord): void {
    getMember(chat, channel.id, user.id);
    if (chat.db.callsEnabled.get(channel.id) === false) {
        throw new ApiError(403, 'calls.disabled.app_error', 'Calls are switched off in this channel.');
    }
    const call = chat.db.calls.get(channel.id) ?? startCall(chat, user, channel);
    call.participants.set(connectionId, {userId: user.id, unmuted: false});
    chat.hub.publish('custom_com.halvane.calls_join', {connID: connectionId}, {connection_id: connectionId});
    publish(chat, 'user_connected', {userID: user.id}, channel.id);
}

const callOf = ({db}: Chat, connectionId: string) =>
    [...db.calls].find(([, {participants}]) => participants.has(connectionId));

export function setVoice(chat: Chat, connectionId: string, unmuted: boolean): void {
    const [channelId = '', call] = callOf(chat, connectionId) ?? [];
    const participant = call?.participants.get(connectionId);
    if (participant) {
        participant.unmuted = unmuted;
        publish(chat, unmuted ? 'user_unmuted' : 'user_muted', {userID: participant.userId}, channelId);
    }
}

/** The call ends with its last participant. */
export function leaveCall(chat: Chat, connectionId: string): void {
    const [channelId = '', call] = callOf(chat, connectionId) ?? [];
    const userID = call?.participants.get(connectionId)?.userId;
    if (!call || !userID) {
        return;
    }
    call.participants.delete(connectionId);
    publish(chat, 'user_disconnected', {userID}, channelId);
    if (call.participants.size === 0) {
        chat.db.calls.delete(channelId);
        editPost(chat, call.post, call.post.message, {...call.post.props, end_at: chat.now()});
    }
}
