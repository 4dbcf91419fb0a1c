import {promisify} from 'node:util';
import {inflate} from 'node:zlib';
import type {ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import {getMediaAddress} from '../../addresses';
import {createLimitedLog} from '../../log';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError} from '../errors';
import type {EventStream} from '../event_stream';
import {MAX_INFLATED_OFFER_BYTES} from '../limits';
import type {CallMedia} from '../media/call_media';
import {getMember} from './channels/channel_access';
import {createPost, editPost} from './posts/posts';

/** A running voice call. Each participant has a separate connection for it, and leaves when that closes. */
export interface Call {
    start_at: number;
    /** The post that announces the call, and the root of its thread. */
    post: PostRecord;
    /** By the id of their connection. */
    participants: Map<string, {userId: string; unmuted: boolean}>;
    /** The user who shares a screen. */
    sharerId?: string;
}

const inflateText = promisify(inflate);
const logFailedOffer = createLimitedLog();

const publish = (chat: Chat, name: string, data: Record<string, unknown>, channel_id: string): void =>
    chat.hub.publish(`custom_com.halvane.calls_${name}`, data, {channel_id});

/** Sends an event about a call to one participant. After an "error", the participant disconnects. */
const publishTo = (chat: Chat, name: 'join' | 'signal' | 'error', connID: string, data?: string): void =>
    chat.hub.publish(`custom_com.halvane.calls_${name}`, {connID, data}, {connection_id: connID});

async function openMedia(chat: Chat, channelId: string): Promise<CallMedia> {
    // Loaded with the first call, as the package takes 30 MB of memory.
    const {CallMedia} = await import('../media/call_media');
    const getCall = () => chat.db.calls.get(channelId);
    const getUserId = (connectionId = '') => getCall()?.participants.get(connectionId)?.userId;
    return new CallMedia({
        isUnmuted: id => getCall()?.participants.get(id)?.unmuted === true,
        onTalkingChange: (id, isTalking) =>
            publish(chat, isTalking ? 'user_voice_on' : 'user_voice_off', {userID: getUserId(id)}, channelId),
        onSharerChange(id) {
            const call = getCall();
            const userID = getUserId(id);
            publish(chat, userID ? 'user_screen_on' : 'user_screen_off', {userID: userID ?? call?.sharerId}, channelId);
            if (call) {
                call.sharerId = userID;
            }
        },
    });
}

function startCall(chat: Chat, user: UserRow, {id: channel_id}: ChannelRecord): Call {
    if (chat.db.callsEnabled.get(channel_id) === false) {
        throw new ApiError(403, 'calls.disabled.app_error', 'Calls are switched off in this channel.');
    }
    const start_at = chat.now();
    const post = createPost(chat, user, {channel_id, message: '', type: 'custom_calls', props: {start_at}});
    const call: Call = {start_at, post, participants: new Map()};
    chat.db.calls.set(channel_id, call);
    chat.callMedia.set(channel_id, openMedia(chat, channel_id));
    publish(chat, 'call_start', {channelID: channel_id, start_at, thread_id: post.id}, channel_id);
    return call;
}

async function removeParticipant(chat: Chat, channelId: string, connectionId: string): Promise<void> {
    chat.db.calls.get(channelId)?.participants.delete(connectionId);
    (await chat.callMedia.get(channelId))?.leave(connectionId);
}

function openCall(chat: Chat, connection: EventStream, user: UserRow, channel: ChannelRecord): Call {
    try {
        getMember(chat, channel.id, user.id);
        return chat.db.calls.get(channel.id) ?? startCall(chat, user, channel);
    } catch (error) {
        publishTo(chat, 'error', connection.id);
        throw error;
    }
}

/**
 * Adds a user to a channel's call, which begins with its first participant. The user leaves it on other devices, and the
 * connection leaves its earlier call. Throws if the user is no member of the channel, or if no call may begin there.
 */
export function joinCall(chat: Chat, connection: EventStream, user: UserRow, channel: ChannelRecord): void {
    const call = openCall(chat, connection, user, channel);
    connection.beginCall();
    if (!call.participants.has(connection.id)) {
        leaveCall(chat, connection.id);
    }
    const [earlier] = [...call.participants].find(([, {userId}]) => userId === user.id) ?? [];
    call.participants.set(connection.id, {userId: user.id, unmuted: false});
    if (earlier && earlier !== connection.id) {
        // A user takes part on one device at a time.
        publishTo(chat, 'error', earlier);
        removeParticipant(chat, channel.id, earlier);
    }
    publishTo(chat, 'join', connection.id);
    publish(chat, 'user_connected', {userID: user.id}, channel.id);
}

const findCall = ({db}: Chat, connectionId: string) =>
    [...db.calls].find(([, {participants}]) => participants.has(connectionId)) ?? [];

/**
 * Connects a participant's browser to the media of the call. The browser gets the answer to its WebRTC offer as an
 * event, or an "error" event.
 */
export async function answerOffer(chat: Chat, {id, localAddress}: EventStream, offer: unknown): Promise<void> {
    try {
        const text = await inflateText(offer as Uint8Array, {maxOutputLength: MAX_INFLATED_OFFER_BYTES});
        const {sdp} = JSON.parse(String(text));
        const [channelId = '', call] = findCall(chat, id);
        const media = await chat.callMedia.get(channelId);
        if (call?.participants.has(id) && media) {
            const address = getMediaAddress(localAddress);
            const answer = await media.answer(id, sdp, address);
            const publicAnswer = answer.replaceAll(address, chat.callAddress ?? address);
            publishTo(chat, 'signal', id, JSON.stringify({type: 'answer', sdp: publicAnswer}));
        }
    } catch (error) {
        if (findCall(chat, id).length) {
            logFailedOffer(`A call could not be connected: ${error}`);
            publishTo(chat, 'error', id);
        }
    }
}

/** Mutes or unmutes a participant, and tells the members of the channel. */
export async function setUnmuted(chat: Chat, connectionId: string, unmuted: boolean): Promise<void> {
    const [channelId = '', call] = findCall(chat, connectionId);
    const participant = call?.participants.get(connectionId);
    if (participant) {
        participant.unmuted = unmuted;
        publish(chat, unmuted ? 'user_unmuted' : 'user_muted', {userID: participant.userId}, channelId);
        if (!unmuted) {
            (await chat.callMedia.get(channelId))?.mute(connectionId);
        }
    }
}

/** Removes a participant from the call. The call ends when the last one leaves. */
export function leaveCall(chat: Chat, connectionId: string): void {
    const [channelId = '', call] = findCall(chat, connectionId);
    const userID = call?.participants.get(connectionId)?.userId;
    if (!call || !userID) {
        return;
    }
    removeParticipant(chat, channelId, connectionId);
    publish(chat, 'user_disconnected', {userID}, channelId);
    if (call.participants.size === 0) {
        chat.db.calls.delete(channelId);
        chat.callMedia.delete(channelId);
        if (!call.post.delete_at) {
            editPost(chat, call.post, call.post.message, {...call.post.props, end_at: chat.now()});
        }
    }
}

/** Removes a user from a channel's call on all devices. Without a user, it ends the call. */
export function removeFromCall(chat: Chat, channelId: string, userId?: string): void {
    const {participants = []} = chat.db.calls.get(channelId) ?? {};
    for (const [connectionId, participant] of participants) {
        if (!userId || participant.userId === userId) {
            publishTo(chat, 'error', connectionId);
            leaveCall(chat, connectionId);
        }
    }
}
