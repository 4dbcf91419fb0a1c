import {createCallAudio} from '@platform/call_audio';
import {createPeer, type Peer, type PeerSignal} from '@platform/peer_connection';
import {createStreamURL, revokeStreamURL} from '@platform/stream_urls';
import {SocketState} from '@platform/websocket';
import type {Client} from '@/client/client';
import {isRecord} from '@/utils/records';
import {retry} from '@/utils/retry';
import {createOwnVoice, type VoiceOptions} from './own_voice';
import {CallsSignalingSocket} from './signalling_socket';

const OPEN_TIMEOUT_MS = 3000;
/** On a slow line, the server's greeting and its answer can each take several seconds. */
const JOIN_TIMEOUT_MS = 15_000;
/** Shorter than the browser's own limit. Some networks block the media of calls. */
const MEDIA_TIMEOUT_MS = 10_000;

interface CallOptions extends Omit<VoiceOptions, 'getPeer'> {
    channelId: string;
    client: Client;
    /** Called when the media of the call gets through, and when it no longer does. */
    onConnectedChange: (isConnected: boolean) => void;
    /** Called once, also after `disconnect`. `isByServer` is set if the server has ended the user's part in the call. */
    onClose: (isByServer: boolean) => void;
    /** Called with the key for `findStream` in stream_urls.ts when the video of a shared screen begins. */
    onScreenShare: (key: string) => void;
}

export type CallsClient = ReturnType<typeof newClient>;

/** Compresses an offer or answer, as the server expects it. */
async function deflate(signal: PeerSignal): Promise<Uint8Array> {
    const bytes = new Blob([JSON.stringify(signal)]).stream().pipeThrough(new CompressionStream('deflate'));
    return new Uint8Array(await new Response(bytes).arrayBuffer());
}

/** Returns a function that sends the offers, answers and candidates of the peer connection in their order. */
function createSignalSender(socket: CallsSignalingSocket) {
    // Compression is asynchronous, and candidates must not overtake their offer.
    let sending = Promise.resolve();
    return (signal: PeerSignal) => {
        sending = sending.then(async () => {
            if (signal.type === 'candidate') {
                socket.send('ice', {data: JSON.stringify(signal.candidate)});
            } else {
                socket.send('sdp', {data: await deflate(signal)}, true);
            }
        });
    };
}

/**
 * Starts joining a channel's call, muted, and returns the controls for it. The server starts a call if there is none.
 * `waitForReady` resolves when the user has joined, and rejects if that fails. Opens the microphone at once, for which
 * browsers ask the user; without one, the user can still listen.
 */
export function newClient({
    channelId,
    client,
    onConnectedChange,
    onClose,
    onScreenShare,
    onMuteChange,
    onMicrophoneLost,
}: CallOptions) {
    const socket = new CallsSignalingSocket(client.getWebSocketUrl(), client.getAuthorizationToken());
    const audio = createCallAudio();
    const voice = createOwnVoice({
        getPeer: () => (isClosed ? undefined : peer),
        onMuteChange(isUnmuted) {
            socket.send(isUnmuted ? 'unmute' : 'mute');
            onMuteChange(isUnmuted);
        },
        onMicrophoneLost,
    });
    const config = retry(() => client.getCallsConfig()).catch(() => disconnect());
    const ready = Promise.withResolvers<void>();
    let peer: Peer | undefined;
    let isClosed = false;
    let isClosedByServer = false;
    let screenURL = '';

    const disconnect = () => {
        if (isClosed) {
            return;
        }
        isClosed = true;
        clearTimeout(timer);
        voice.close();
        peer?.destroy();
        audio.stop();
        revokeStreamURL(screenURL);
        socket.close();
        ready.reject(new Error('unable to connect to the voice call'));
        onClose(isClosedByServer);
    };
    setTimeout(() => socket.state() === SocketState.CONNECTING && disconnect(), OPEN_TIMEOUT_MS);
    let timer = setTimeout(disconnect, JOIN_TIMEOUT_MS);

    const play = (stream: MediaStream) => {
        if (stream.getVideoTracks().length) {
            revokeStreamURL(screenURL);
            screenURL = createStreamURL(stream);
            onScreenShare(screenURL);
        } else {
            audio.play(stream);
        }
    };

    socket.on('open', () => socket.send('join', {channelID: channelId}));
    socket.on('join', async () => {
        const iceServers = (await config)?.ICEServers ?? [];
        if (isClosed || peer) {
            return;
        }
        clearTimeout(timer);
        timer = setTimeout(disconnect, MEDIA_TIMEOUT_MS);
        const handleConnectedChange = (isConnected: boolean) => {
            if (isConnected) {
                clearTimeout(timer);
            }
            onConnectedChange(isConnected);
        };
        audio.start();
        try {
            peer = createPeer(iceServers, {
                onSignal: createSignalSender(socket),
                onStream: play,
                onConnectedChange: handleConnectedChange,
                onError: disconnect,
            });
            ready.resolve();
        } catch {
            // The browser refuses invalid addresses of ICE servers.
            disconnect();
        }
    });
    socket.on('message', ({type, sdp}) => {
        // The server's answers contain its candidates.
        if (type === 'offer' || type === 'answer') {
            peer?.signal({type, sdp});
        }
    });
    socket.on('error', error => {
        isClosedByServer = isRecord(error) && 'connID' in error;
        disconnect();
    });
    socket.on('close', disconnect);
    return {disconnect, mute: voice.mute, unmute: voice.unmute, waitForReady: () => ready.promise};
}
