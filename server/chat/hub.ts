import type {IncomingMessage} from 'node:http';
import {decode} from '@msgpack/msgpack';
import {parse as parseCookies} from 'hono/utils/cookie';
import type {WebSocket} from 'ws';
import {parseBearerToken, SESSION_COOKIE} from './authenticate';
import type {Chat} from './chat';
import {getVersionId} from './config';
import type {SessionRow} from './db';
import {ApiError, toApiError} from './errors';
import {EventStream} from './event_stream';
import {isRecord} from './http';
import {assertStructure, MAX_CONNECTIONS, MAX_LOGIN_BYTES} from './limits';
import {leaveCall} from './rules/calls';
import {canSeeUser} from './rules/users/find_users';
import {findSession} from './rules/users/sessions';
import {setPresence} from './rules/users/statuses';
import {runSocketAction} from './socket_actions';

/** The recipients of an event: users who match every field that is set. Without any field, all users. */
export interface Broadcast {
    user_id?: string;
    channel_id?: string;
    team_id?: string;
    /** The ids of the users who don't get the event. */
    omit_users?: Record<string, true> | null;
    /** Limits the event to users who may see this user. */
    seen_user_id?: string;
    /** Limits the event to one connection. The separate connection of a call gets no other events. */
    connection_id?: string;
}

interface Frame {
    action: string;
    seq: number;
    data: Record<string, unknown>;
}

const UNLIMITED: Broadcast = {omit_users: null, user_id: '', channel_id: '', team_id: ''};
const RESUMABLE_MS = 5 * 60 * 1000;

const createAuthenticationError = () =>
    new ApiError(
        401,
        'api.web_socket_router.not_authenticated.app_error',
        'WebSocket connection is not authenticated.',
    );

const createFrameError = () =>
    new ApiError(400, 'api.web_socket_router.bad_message.app_error', 'The WebSocket message is invalid.');

function getSessionToken({headers}: IncomingMessage): string | undefined {
    return parseBearerToken(headers.authorization) ?? parseCookies(headers.cookie ?? '')[SESSION_COOKIE];
}

/** For binary messages, which carry only the offer for a call. */
const BINARY_LIMITS = {maxArrayLength: 0, maxMapLength: 10, maxExtLength: 0};

/** Parses a client's message. Throws if it is invalid, or if it exceeds the limits. */
function readFrame(raw: Buffer, isBinary: boolean): Frame {
    const frame = parseFrame(raw, isBinary);
    if (!isRecord(frame) || typeof frame.action !== 'string' || !Number.isInteger(frame.seq)) {
        throw createFrameError();
    }
    assertStructure(frame);
    return {action: frame.action, seq: Number(frame.seq), data: isRecord(frame.data) ? frame.data : {}};
}

function parseFrame(raw: Buffer, isBinary: boolean): unknown {
    try {
        return isBinary ? decode(raw, BINARY_LIMITS) : JSON.parse(String(raw));
    } catch {
        throw createFrameError();
    }
}

/** Keeps the websocket connections, sends events to their recipients and answers the clients' actions. */
export class Hub {
    /** For tests: whether connections are refused, and whether clients that reconnect get a new stream. */
    refusesConnections = false;
    refusesResuming = false;

    private readonly streams = new Map<string, EventStream>();

    constructor(private readonly chat: Chat) {}

    /** Sends an event. Clients expect most records in `data` as JSON text, but "user" and "config" as objects. */
    publish(event: string, data: Record<string, unknown>, broadcast: Broadcast): void {
        const text = JSON.stringify({event, data, broadcast: {...UNLIMITED, ...broadcast}});
        for (const stream of this.streams.values()) {
            if (this.isRecipient(broadcast, stream)) {
                stream.push(text);
            }
        }
    }

    /** Once a new socket is authenticated, opens or resumes the stream of its events, and sets the user online. */
    connect(socket: WebSocket, request: IncomingMessage): void {
        const openFor = (token: string | undefined) => {
            const session = findSession(this.chat, token);
            return session && this.openStream(socket, session, request);
        };
        let stream = openFor(getSessionToken(request));

        const answer = ({action, data}: Frame) => {
            if (action === 'authentication_challenge' && typeof data.token === 'string') {
                stream ??= openFor(data.token);
            }
            if (!stream) {
                throw createAuthenticationError();
            }
            return runSocketAction(this.chat, stream, action, data);
        };
        socket.on('message', (raw, isBinary) => {
            let seq_reply = 0;
            try {
                const message = raw as Buffer;
                // Before the login, clients can only send a short text with their token.
                if (!stream && (isBinary || message.length > MAX_LOGIN_BYTES)) {
                    throw createAuthenticationError();
                }
                const frame = readFrame(message, isBinary);
                seq_reply = frame.seq;
                socket.send(JSON.stringify({status: 'OK', data: answer(frame), seq_reply}));
            } catch (error) {
                socket.send(JSON.stringify({status: 'FAIL', error: toApiError(error), seq_reply}));
            }
            if (!stream) {
                socket.close();
            }
        });
        socket.on('error', () => socket.terminate());
        socket.on('close', () => {
            if (!stream?.detach(socket, this.chat.clock())) {
                return;
            }
            if (stream.isForCall) {
                leaveCall(this.chat, stream.id);
                this.streams.delete(stream.id);
            }
            if (!this.isConnected(stream.userId)) {
                setPresence(this.chat, stream.userId, false);
            }
        });
    }

    /** Closes the connections of a session that has ended, and deletes their streams. */
    endSession(sessionId: string): void {
        for (const stream of this.streams.values()) {
            if (stream.sessionId === sessionId) {
                this.end(stream);
            }
        }
    }

    private end(stream: EventStream): void {
        this.streams.delete(stream.id);
        stream.disconnect();
    }

    /** For tests: closes the user's connections, which clients can resume. */
    disconnect(userId: string): void {
        for (const stream of this.streamsOf(userId)) {
            stream.disconnect();
        }
    }

    /** For tests: numbers the user's next event, but does not send it. */
    loseNextEvent(userId: string): void {
        for (const stream of this.streamsOf(userId)) {
            stream.skipsNextEvent = true;
        }
    }

    /** Whether the session's app is in the foreground: in the background, it keeps only the connection of a call. */
    isInForeground(sessionId: string): boolean {
        return [...this.streams.values()].some(
            stream => stream.sessionId === sessionId && stream.closedAt === undefined && !stream.isForCall,
        );
    }

    private streamsOf(userId: string): EventStream[] {
        return [...this.streams.values()].filter(stream => stream.userId === userId);
    }

    private isConnected(userId: string): boolean {
        return this.streamsOf(userId).some(stream => stream.closedAt === undefined);
    }

    private isRecipient(
        {user_id, channel_id, team_id, omit_users, seen_user_id, connection_id}: Broadcast,
        stream: EventStream,
    ): boolean {
        const {userId} = stream;
        const {users, channelMembers, teamMembers} = this.chat.db;
        const [viewer, seen] = [users.get(userId), users.get(seen_user_id ?? '')];
        return (
            (!user_id || user_id === userId) &&
            (connection_id ? connection_id === stream.id : !stream.isForCall) &&
            !omit_users?.[userId] &&
            (!seen || (viewer !== undefined && canSeeUser(this.chat, viewer)(seen))) &&
            (!channel_id || channelMembers.get(channel_id)?.has(userId) === true) &&
            (!team_id || teamMembers.get(team_id)?.has(userId) === true)
        );
    }

    private openStream(socket: WebSocket, session: SessionRow, request: IncomingMessage): EventStream {
        this.deleteOldStreams();
        const query = new URLSearchParams(request.url?.split('?')[1]);
        const sequence = Number(query.get('sequence_number'));
        const earlier = this.streams.get(query.get('connection_id') ?? '');
        const isResumed = !this.refusesResuming && earlier?.sessionId === session.id && earlier.canResumeFrom(sequence);
        const stream = isResumed ? earlier : new EventStream(this.chat.newId(), session.user_id, session.id);
        for (const old of isResumed ? [] : this.streamsOf(session.user_id).slice(0, 1 - MAX_CONNECTIONS)) {
            this.end(old);
        }
        stream.localAddress = request.socket.localAddress ?? '';
        this.streams.set(stream.id, stream);
        stream.attach(socket, isResumed ? sequence : 0);
        if (!isResumed) {
            const hello = {connection_id: stream.id, server_version: getVersionId(this.chat.db.config)};
            this.publish('hello', hello, {connection_id: stream.id});
        }
        setPresence(this.chat, session.user_id, true);
        return stream;
    }

    private deleteOldStreams(): void {
        const oldest = this.chat.clock() - RESUMABLE_MS;
        for (const {id, closedAt} of this.streams.values()) {
            if (closedAt !== undefined && closedAt < oldest) {
                this.streams.delete(id);
            }
        }
    }
}
