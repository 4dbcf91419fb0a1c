import {
    useAudioLevelIndication as audioLevel,
    useOPUS as opus,
    RTCPeerConnection,
    type RTCRtpTransceiver,
    RTP_EXTENSION_URI,
    RtpHeader,
    RtpPacket,
    useVP8 as vp8,
} from 'werift';

/** Audio below this level counts as silence, in decibels below the maximum. */
const SILENCE_LEVEL = 50;
/** A participant is talking until this long after the last sound. Pauses between words are shorter. */
const TALKING_TIMEOUT_MS = 600;

/** The microphone or the shared screen of a participant. */
interface Source {
    participantId: string;
    transceiver: RTCRtpTransceiver;
    lastSoundAt: number;
}

interface Participant {
    connection: RTCPeerConnection;
    /** The source that is forwarded on each transceiver of the connection. */
    forwarded: Map<RTCRtpTransceiver, Source | undefined>;
    isTalking: boolean;
}

export interface CallMediaOptions {
    isUnmuted: (participantId: string) => boolean;
    onTalkingChange: (participantId: string, isTalking: boolean) => void;
    /** Called without an id when no screen is shared any more. */
    onSharerChange: (participantId?: string) => void;
}

const isSharingScreen = ({connection}: Participant): boolean =>
    connection
        .getTransceivers()
        .some(({kind, currentDirection}) => kind === 'video' && currentDirection === 'sendrecv');

const requestKeyFrame = ({transceiver: {receiver}}: Source): void => {
    receiver.sendRtcpPLI(receiver.track.ssrc ?? 0);
};

/**
 * Forwards the audio of each participant, and one shared screen, to the others. Each browser offers a fixed number of
 * transceivers to receive on, which are reassigned to those who are talking. So nobody renegotiates when a participant
 * joins, leaves or mutes.
 */
export class CallMedia {
    private readonly participants = new Map<string, Participant>();
    /** The participants who share a screen. Only the screen of the last one is forwarded. */
    private sharerIds: string[] = [];

    constructor(private readonly options: CallMediaOptions) {}

    /** Returns the answer to a browser's offer. The browser connects to `address`. Throws if there is no free UDP port. */
    async answer(id: string, offer: string, address: string): Promise<string> {
        const participant = this.participants.get(id) ?? this.connect(id, address);
        const {connection} = participant;
        // The browser opens the connection, so its own candidates are not needed.
        const sdp = offer.replace(/^a=candidate:.*\r\n/gm, '');
        await connection.setRemoteDescription({type: 'offer', sdp});
        await connection.setLocalDescription();
        const answer = connection.localDescription?.sdp ?? '';
        if (!answer.includes('a=candidate:')) {
            throw new Error('There is no free UDP port for the call.');
        }
        if (this.participants.has(id)) {
            this.setSharing(id, isSharingScreen(participant));
        }
        return answer;
    }

    /** Ends the talking state of a muted participant, whose packets have stopped. */
    mute(id: string): void {
        const participant = this.participants.get(id);
        if (participant) {
            this.setTalking(id, participant, false);
        }
    }

    leave(id: string): void {
        this.participants.get(id)?.connection.close();
        this.participants.delete(id);
        this.setSharing(id, false);
    }

    private connect(id: string, address: string): Participant {
        const connection = new RTCPeerConnection({
            // Without ICE lite, the package asks a public STUN server for this machine's address.
            iceLite: true,
            iceServers: [],
            iceUseIpv6: false,
            // With several addresses, some connections never open.
            iceInterfaceAddresses: {udp4: address},
            iceAdditionalHostAddresses: [address],
            bundlePolicy: 'max-bundle',
            codecs: {audio: [opus()], video: [vp8()]},
            headerExtensions: {audio: [audioLevel()]},
        });
        const participant: Participant = {connection, forwarded: new Map(), isTalking: false};
        this.participants.set(id, participant);
        connection.onRemoteTransceiverAdded.subscribe(transceiver => {
            transceiver.setDirection('sendrecv');
            // As a DTLS client, the server would keep retrying for half a minute after a participant has left early.
            transceiver.dtlsTransport.role = 'server';
            participant.forwarded.set(transceiver, undefined);
            transceiver.sender.onPictureLossIndication.subscribe(() => {
                const source = participant.forwarded.get(transceiver);
                if (source) {
                    requestKeyFrame(source);
                }
            });
            const source: Source = {participantId: id, transceiver, lastSoundAt: Number.NEGATIVE_INFINITY};
            transceiver.onTrack.subscribe(track =>
                track.onReceiveRtp.subscribe((packet, extensions) => {
                    if (transceiver.kind === 'video') {
                        this.forward(source, packet);
                    } else if (this.options.isUnmuted(id)) {
                        const {level = 0} = extensions?.[RTP_EXTENSION_URI.audioLevelIndication] ?? {};
                        if (level < SILENCE_LEVEL) {
                            source.lastSoundAt = performance.now();
                        }
                        this.setTalking(id, participant, this.isActive(source));
                        this.forward(source, packet);
                    }
                }),
            );
        });
        return participant;
    }

    private setTalking(id: string, participant: Participant, isTalking: boolean): void {
        if (isTalking !== participant.isTalking) {
            participant.isTalking = isTalking;
            this.options.onTalkingChange(id, isTalking);
        }
    }

    private setSharing(id: string, isSharing: boolean): void {
        const before = this.sharerIds.at(-1);
        if (isSharing !== this.sharerIds.includes(id)) {
            this.sharerIds = isSharing ? [...this.sharerIds, id] : this.sharerIds.filter(other => other !== id);
        }
        const sharerId = this.sharerIds.at(-1);
        if (sharerId !== before) {
            this.options.onSharerChange(sharerId);
        }
    }

    private forward(source: Source, {header, payload}: RtpPacket): void {
        const {sequenceNumber, timestamp, marker} = header;
        for (const [id, receiver] of this.participants) {
            const transceiver = id === source.participantId ? undefined : this.assign(receiver, source, header);
            // `sendRtp` changes the packet, so each receiver needs a new one.
            transceiver?.sender.sendRtp(new RtpPacket(new RtpHeader({sequenceNumber, timestamp, marker}), payload));
        }
    }

    private isActive({transceiver, participantId, lastSoundAt}: Source): boolean {
        return transceiver.kind === 'video'
            ? participantId === this.sharerIds.at(-1)
            : performance.now() - lastSoundAt < TALKING_TIMEOUT_MS;
    }

    /**
     * Returns the transceiver that forwards the source to a receiver. An active source without one takes over the one
     * that has been inactive for longest.
     */
    private assign({forwarded}: Participant, source: Source, first: RtpHeader): RTCRtpTransceiver | undefined {
        const transceivers = [...forwarded].filter(([{kind}]) => kind === source.transceiver.kind);
        const [assigned] = transceivers.find(([, other]) => other === source) ?? [];
        if (assigned || !this.isActive(source)) {
            return assigned;
        }
        const [[free] = []] = transceivers
            .filter(
                ([{dtlsTransport}, other]) => dtlsTransport.state === 'connected' && !(other && this.isActive(other)),
            )
            .sort(([, one], [, other]) => (one?.lastSoundAt ?? 0) - (other?.lastSoundAt ?? 0));
        if (free) {
            forwarded.set(free, source);
            // The receiver sees one continuous stream.
            const {sequenceNumber, timestamp} = first;
            free.sender.replaceRTP({sequenceNumber: sequenceNumber - 1, timestamp: timestamp - 960});
            if (free.kind === 'video') {
                requestKeyFrame(source);
            }
        }
        return free;
    }
}
