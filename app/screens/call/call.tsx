/*
 * Draws the joined call from the store and keeps the screen's life tied to it. The main component
 * reads the call, its connection state and the current speaker, and passes each participant and
 * the shared stream down to small components that look up names themselves. Leaving dispatches an
 * action and does not close the screen directly: the joined channel's id becomes empty in the
 * store, and an effect then removes the screen. A call that ends in another way takes the same
 * path.
 */
import {allowRotation} from '@platform/orientation';
import {findStream} from '@platform/stream_urls';
import {useContext, useEffect, useRef, useState} from 'react';
import {leaveCall} from '@/calls/join_and_leave_call';
import {CallAvatar} from '@/components/calls/call_avatar';
import {CallDuration} from '@/components/calls/call_duration';
import {useOwnVoice} from '@/components/calls/use_own_voice';
import {useSpeaker} from '@/components/calls/use_speaker';
import {ThemedStatusBar} from '@/components/frame/themed_status_bar';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {TopBar} from '@/components/kit/top_bar';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import type {CallParticipant} from '@/model/calls';
import {announce} from '@/navigation/announcer';
import {popTopScreen, showModalOverCurrentContext} from '@/navigation/helpers';
import {openThread} from '@/navigation/open/open_thread';
import {ScreenContext} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentCall, getJoinedChannelId, getScreenShareURL, isParticipantMuted} from '@/store/selectors/calls';
import {getChannelNameWithTeam} from '@/store/selectors/channels/channels';
import {getDisplayName} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import styles from './call.module.css';
import {CallButton} from './call_button';

interface ParticipantProps {
    participant: CallParticipant;
    /**
     * True for at most one participant at a time, as it comes from comparing ids with a single
     * speaker id.
     */
    isTalking: boolean;
    /**
     * 'm' while a screen is shared, to leave room for the video, else 'l'.
     */
    size: 'm' | 'l';
}

/**
 * A component of its own, so that each participant has its own subscriptions to name and mute
 * state. The avatar takes a volume, but here it is just 1 for the speaker and 0 for the others.
 */
function Participant({participant, isTalking, size}: ParticipantProps) {
    const name = useSelector(state => getDisplayName(state, participant.id));
    const muted = useSelector(state => isParticipantMuted(state, participant));
    return (
        <li className={styles.participant}>
            <CallAvatar userId={participant.id} volume={isTalking ? 1 : 0} muted={muted} size={size} />
            <span className="line">{name}</span>
        </li>
    );
}

function SharedScreen({stream, sharerId}: {stream: MediaStream; sharerId: string}) {
    const name = useSelector(state => getDisplayName(state, sharerId));
    const video = useRef<HTMLVideoElement>(null);
    useEffect(() => {
        // A stream is an object and has no HTML attribute, so it is set on the element after
        // mounting, and again when another stream arrives.
        if (video.current) {
            video.current.srcObject = stream;
        }
    }, [stream]);
    return (
        <figure className={styles.screen} data-testid="screen-share-container">
            <video ref={video} autoPlay muted playsInline />
            <figcaption>
                <IntlText id="mobile.calls.screen" values={{name}} />
            </figcaption>
        </figure>
    );
}

function Controls() {
    const text = useText();
    const dispatch = useDispatch();
    // Undefined when there is no current call. The thread button is then disabled, and its handler
    // checks again before it reads the ids.
    const call = useSelector(getCurrentCall);
    // In the mute button the icon shows the present state and the label names what a press does:
    // while unmuted, a plain microphone with the label for muting.
    const {isUnmuted, toggle} = useOwnVoice();
    return (
        <div className={styles.controls}>
            <CallButton
                icon={isUnmuted ? 'microphone' : 'microphone-off'}
                label={text(isUnmuted ? 'mobile.calls.mute' : 'mobile.calls.unmute')}
                className={concatStyles(styles.mute, isUnmuted && styles.live)}
                onPress={toggle}
                testID="mute-unmute"
            />
            <CallButton
                icon="phone-hangup"
                label={text('mobile.calls.leave')}
                className={styles.leave}
                onPress={() => {
                    // This doesn't close the screen. The effect in `Call` does so once the joined
                    // channel's id is empty.
                    dispatch(leaveCall());
                    announce(text('mobile.calls.left'));
                }}
                testID="leave"
            />
            <CallButton
                icon="message-text-outline"
                label={text('mobile.calls.thread')}
                disabled={!call}
                onPress={() => call && dispatch(openThread(call.threadId, call.channelId))}
            />
            <CallButton icon="settings-outline" label={text('mobile.routes.settings')} disabled />
            <CallButton
                icon="dots-horizontal"
                label={text('mobile.calls.more')}
                onPress={() => showModalOverCurrentContext('CallOtherActions')}
            />
        </div>
    );
}

/**
 * The joined call: its participants, a shared screen and the controls. The screen closes when the user leaves the call
 * or it ends.
 */
export function Call({speakerId: firstSpeakerId}: ScreenProps['Call']) {
    const text = useText();
    const {componentId, isVisible} = useContext(ScreenContext);
    const channelId = useSelector(getJoinedChannelId);
    const channelName = useSelector(state => getChannelNameWithTeam(state, channelId));
    const isConnected = useSelector(state => state.entities.calls.isConnected);
    // Without a call the defaults give an empty list, no shared screen and no start time, so the
    // screen can still be drawn until the effect below closes it.
    const {participants = {}, screenOn = '', startTime} = useSelector(getCurrentCall) ?? {};
    const stream = findStream(useSelector(getScreenShareURL));
    // The prop is renamed above, so that the hook's result can be called `speakerId`. The prop is
    // merely an input to the hook.
    const speakerId = useSpeaker(channelId, firstSpeakerId);
    /** Whether the bar and the controls are shown in landscape. */
    const [areControlsShown, setControlsShown] = useState(false);
    // Both parts are needed: the call can name a sharer before the stream is found here, and the
    // participants then stay large. The check also tells TypeScript that `stream` is defined where
    // the video is drawn.
    const isSharing = screenOn !== '' && stream !== undefined;

    // `isVisible` is a dependency so that a call that ended under its thread is noticed later: the
    // effect runs again when the thread closes, and removes this screen then.
    useEffect(() => {
        // While the call's thread covers this screen, it stays open below.
        if (!channelId && isVisible) {
            popTopScreen(componentId);
        }
    }, [channelId, isVisible, componentId]);
    // Passed directly as the effect, so it runs once after mounting, and a function that it
    // returns is called when the screen closes.
    useEffect(allowRotation, []);

    // React writes false into a data attribute as the text "false", which a selector for the bare
    // attribute would still match. `undefined` leaves the attribute out.
    return (
        <main
            className={concatStyles('themed', styles.call)}
            data-sharing={isSharing || undefined}
            data-controls={areControlsShown || undefined}
        >
            <ThemedStatusBar headerColor="#000000" />
            <TopBar
                title={channelName}
                subtitle={
                    isConnected ? (
                        startTime && <CallDuration value={startTime} updateIntervalInSeconds={1} />
                    ) : (
                        <IntlText id="mobile.offlineIndicator.connecting" />
                    )
                }
                right={
                    <IconButton
                        icon="arrow-collapse"
                        label={text('mobile.calls.collapse')}
                        onPress={() => popTopScreen(componentId)}
                    />
                }
            />
            {/* biome-ignore lint/a11y: the focus shows the controls to people who use a keyboard. */}
            <div className={styles.content} onClick={() => setControlsShown(!areControlsShown)}>
                <ul className={styles.participants} data-testid="users-list">
                    {Object.values(participants).map(participant => (
                        <Participant
                            key={participant.id}
                            participant={participant}
                            isTalking={participant.id === speakerId}
                            size={isSharing ? 'm' : 'l'}
                        />
                    ))}
                </ul>
                {isSharing && <SharedScreen stream={stream} sharerId={screenOn} />}
            </div>
            <Controls />
        </main>
    );
}
