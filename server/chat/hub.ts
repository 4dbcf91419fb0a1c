import type {IncomingMessage} from 'node:http';
import {decode} from '@msgpack/msgpack';
import {parse as parseCookies} from 'hono/utils/cookie';
import type {RawData, WebSocket} from 'ws';
import {bearerToken, SESSION_COOKIE} from './authenticate';
import type {Chat} from './chat';
import {versionId} from './config';
import type {SessionRow} from './db';
import {ApiError, refusal} from './errors';
import {EventStream} from './event_stream';
import {leaveCall} from './rules/calls';
import {findSession} from './rules/users/sessions';
import {setPresence} from './rules/users/statuses';
import {runSocketAction} from './socket_actions';

/** Whom an event is for: those who meet every field that is set. Without any it is for everyone. */
export interface Broadcast {
    user_id?: string;
    channel_id?: string;
    team_id?: string;
    omit_users?: Record<string, true> | null;
    /** One connection alone. */
    connection_id?: string;
}

interface Frame {
    action: string;
    seq: number;
    data: Record<string, unknown>;
}

const UNLIMITED: Broadcast = {omit_users: null, user_id: '', channel_id: '', team_id: ''};
const RESUMABLE_MILLISECONDS = 5 * 60 * 1000;

const notAuthenticated = () =>
    new ApiError(
        401,
        'api.web_socket_router.not_authenticated.app_error',
        'WebSocket connection is not authenticated.',
    );

function tokenOf({headers}: IncomingMessage): string | undefined {
    return bearerToken(headers.authorization) ?? parseCookies(headers.cookie ?? '')[SESSION_COOKIE];
}

function readFrame(raw: RawData, isBinary: boolean): Frame | undefined {
    try {
        const {action, seq, data} = isBinary ? (decode(raw as Buffer) as Frame) : JSON.parse(String(raw));
        return typeof action === 'string' && Number.isInteger(seq) ? {action, seq, data: data ?? {}} : undefined;
    } catch {
        return undefined;
    }
}

/** Hands events to the connections that may have them, numbered per connection. */
export class Hub {
    /** For tests: lets nobody connect, or lets those who come back only start anew. */
    refusesConnections = false;
    refusesResuming = false;

    private readonly streams = new Map<string, EventStream>();

    constructor(private readonly chat: Chat) {}

    /** Records travel as the server sends them: most as JSON text, "user" and "config" as objects. */
    publish(event: string, data: Record<string, unknown>, broadcast: Broadcast): void {
        const text = JSON.stringify({event, data, broadcast: {...UNLIMITED, ...broadcast}});
        for (const stream of this.streams.values()) {
            if (this.isFor(broadcast, stream)) {
                stream.push(text);
            }
        }
    }

    connect(socket: WebSocket, request: IncomingMessage): void {
        const openFor = (token: string | undefined) => {
            const session = findSession(this.chat, token);
            return session && this.openStream(socket, session, request);
        };
        let stream = openFor(tokenOf(request));

        const answer = ({action, data}: Frame) => {
            if (action === 'authentication_challenge') {
                stream ??= openFor(String(data.token));
            }
            if (!stream) {
                throw notAuthenticated();
            }
            return runSocketAction(this.chat, stream, action, data);
        };
        socket.on('message', (raw, isBinary) => {
            const frame = readFrame(raw, isBinary);
            if (!frame) {
                return;
            }
            try {
                socket.send(JSON.stringify({status: 'OK', data: answer(frame), seq_reply: frame.seq}));
            } catch (error) {
                socket.send(JSON.stringify({status: 'FAIL', error: refusal(error), seq_reply: frame.seq}));
            }
            if (!stream) {
                socket.close();
            }
        });
        socket.on('error', () => socket.terminate());
        socket.on('close', () => {
            if (!stream?.release(socket, this.chat.clock())) {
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

    /** Ends the connections of a session that is over; they cannot be taken up again. */
    endSession(sessionId: string): void {
        for (const stream of this.streams.values()) {
            if (stream.sessionId === sessionId) {
                this.streams.delete(stream.id);
                stream.drop();
            }
        }
    }

    /** For tests: breaks the user's connections, which can be taken up again. */
    drop(userId: string): void {
        for (const stream of this.streamsOf(userId)) {
            stream.drop();
        }
    }

    /** For tests: numbers the user's next event, but lets it get lost on the way. */
    loseNextEvent(userId: string): void {
        for (const stream of this.streamsOf(userId)) {
            stream.losesNext = true;
        }
    }

    private streamsOf(userId: string): EventStream[] {
        return [...this.streams.values()].filter(stream => stream.userId === userId);
    }

    private isConnected(userId: string): boolean {
        return this.streamsOf(userId).some(stream => stream.closedAt === undefined);
    }

    private isFor({user_id, channel_id, team_id, omit_users, connection_id}: Broadcast, stream: EventStream): boolean {
        const {userId} = stream;
        const {channelMembers, teamMembers} = this.chat.db;
        const teamMember = team_id ? teamMembers.get(team_id)?.get(userId) : undefined;
        return (
            (!user_id || user_id === userId) &&
            (connection_id ? connection_id === stream.id : !stream.isForCall) &&
            !omit_users?.[userId] &&
            (!channel_id || channelMembers.get(channel_id)?.has(userId) === true) &&
            (!team_id || (teamMember !== undefined && !teamMember.delete_at))
        );
    }

    private openStream(socket: WebSocket, session: SessionRow, request: IncomingMessage): EventStream {
        this.forgetOldStreams();
        const query = new URLSearchParams(request.url?.split('?')[1]);
        const sequence = Number(query.get('sequence_number'));
        const earlier = this.streams.get(query.get('connection_id') ?? '');
        const resumes = !this.refusesResuming && earlier?.sessionId === session.id && earlier.canResumeFrom(sequence);
        const stream = resumes ? earlier : new EventStream(this.chat.newId(), session.user_id, session.id);
        stream.localAddress = request.socket.localAddress ?? '';
        this.streams.set(stream.id, stream);
        stream.carry(socket, resumes ? sequence : 0);
        if (!resumes) {
            const hello = {connection_id: stream.id, server_version: versionId(this.chat.db.config)};
            this.publish('hello', hello, {connection_id: stream.id});
        }
        setPresence(this.chat, session.user_id, true);
        return stream;
    }

    private forgetOldStreams(): void {
        const oldest = this.chat.clock() - RESUMABLE_MILLISECONDS;
        for (const {id, closedAt} of this.streams.values()) {
            if (closedAt !== undefined && closedAt < oldest) {
                this.streams.delete(id);
            }
        }
    }
}
