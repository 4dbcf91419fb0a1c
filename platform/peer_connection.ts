/** An offer, an answer or an ICE candidate for the other end of the connection. */
export type PeerSignal = {type: RTCSdpType; sdp: string} | {type: 'candidate'; candidate: RTCIceCandidate};

export interface PeerHandlers {
    onSignal: (signal: PeerSignal) => void;
    /** Called with each remote track, in a stream of its own. */
    onStream: (stream: MediaStream) => void;
    /** Called with `false` if nothing gets through any more. The browser then waits some seconds before it gives up. */
    onConnectedChange: (isConnected: boolean) => void;
    /** Called when the connection could not be opened, or is lost. */
    onError: (error: unknown) => void;
}

/** The tracks that can be received at the same time: four voices and a shared screen. */
const RECEIVED_KINDS = ['audio', 'audio', 'audio', 'audio', 'video'];

export type Peer = ReturnType<typeof createPeer>;

/**
 * Opens a WebRTC connection. This end makes the first offer. The caller has to send the signals from `onSignal` to the
 * other end, and pass the answers to `signal`.
 */
export function createPeer(iceServers: RTCIceServer[], {onSignal, onStream, onConnectedChange, onError}: PeerHandlers) {
    const connection = new RTCPeerConnection({iceServers, bundlePolicy: 'max-bundle'});
    let sender: RTCRtpSender | undefined;

    const attempt = async (step: () => Promise<void>) => {
        try {
            await step();
        } catch (error) {
            if (connection.signalingState !== 'closed') {
                onError(error);
            }
        }
    };
    /** Sends an offer, or the answer to a remote one. */
    const sendDescription = async () => {
        await connection.setLocalDescription();
        const {type, sdp} = connection.localDescription ?? {};
        if (type && sdp) {
            onSignal({type, sdp});
        }
    };
    connection.onnegotiationneeded = () => attempt(sendDescription);
    connection.onicecandidate = ({candidate}) => candidate && onSignal({type: 'candidate', candidate});
    connection.ontrack = ({track}) => onStream(new MediaStream([track]));
    connection.onconnectionstatechange = () => {
        const {connectionState} = connection;
        if (connectionState === 'connected' || connectionState === 'disconnected') {
            onConnectedChange(connectionState === 'connected');
        } else if (connectionState === 'failed') {
            onError(new Error('The connection to the call failed.'));
        }
    };
    for (const kind of RECEIVED_KINDS) {
        connection.addTransceiver(kind, {direction: 'recvonly'});
    }

    return {
        /** Handles a remote offer or answer. Answers an offer through `onSignal`. */
        signal: (description: RTCSessionDescriptionInit) =>
            attempt(async () => {
                await connection.setRemoteDescription(description);
                if (description.type === 'offer') {
                    await sendDescription();
                }
            }),
        /** Starts sending the audio of a microphone. */
        addStream(stream: MediaStream) {
            for (const track of stream.getAudioTracks()) {
                sender = connection.addTrack(track, stream);
            }
        },
        /** Sends another track instead of the one of `addStream`, or none. */
        replaceTrack: (track: MediaStreamTrack | null) => sender?.replaceTrack(track),
        destroy: () => connection.close(),
    };
}
