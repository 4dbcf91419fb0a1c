import {createMicrophone} from '@platform/microphone';
import type {Peer} from '@platform/peer_connection';

export interface VoiceOptions {
    /** Returns the connection that sends the voice. Undefined before it is made, and after it was closed. */
    getPeer: () => Peer | undefined;
    /** Called whenever the microphone is muted or unmuted. */
    onMuteChange: (isUnmuted: boolean) => void;
    /** Called when the user is muted because the microphone was unplugged, or may no longer be used. */
    onMicrophoneLost: () => void;
}

/** Opens the microphone, and sends its sound while the user is unmuted. */
export function createOwnVoice({getPeer, onMuteChange, onMicrophoneLost}: VoiceOptions) {
    const microphone = createMicrophone(() => {
        if (voice) {
            mute();
            onMicrophoneLost();
        }
    });
    /** The microphone's track while it is unmuted. */
    let voice: MediaStreamTrack | undefined;
    let isStreamAdded = false;

    const mute = () => {
        if (voice) {
            getPeer()?.replaceTrack(null);
            voice.enabled = false;
            voice = undefined;
            onMuteChange(false);
        }
    };
    /** Rejects with a `MicrophoneError` if there is no microphone. */
    const unmute = async () => {
        const stream = await microphone.open();
        const [track] = stream.getAudioTracks();
        const peer = getPeer();
        if (!track || !peer || voice) {
            return;
        }
        if (isStreamAdded) {
            peer.replaceTrack(track);
        } else {
            peer.addStream(stream);
            isStreamAdded = true;
        }
        track.enabled = true;
        voice = track;
        onMuteChange(true);
    };
    // Opened in advance, as it takes too long to do when the user unmutes.
    microphone.open().catch(() => undefined);
    return {mute, unmute, close: microphone.close};
}
