/*
 * Follows the joined call in the store and renders it as a bar, or as nothing without a call. The
 * joined channel's id leads to the channel's name and the speaker, and the connection decides
 * whether that speaker is shown. The state of the user's microphone feeds both the mute button and
 * the announcement. All hooks run before the early return, so the bar also reports when it is
 * hidden.
 */
import {useEffect, useEffectEvent} from 'react';
import {ThemedStatusBar} from '@/components/frame/themed_status_bar';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getJoinedChannelId} from '@/store/selectors/calls';
import {getChannelNameWithTeam} from '@/store/selectors/channels/channels';
import {getDisplayName} from '@/store/selectors/users/users';
import {concatStyles} from '@/styles/class_names';
import {CallAvatar} from './call_avatar';
import styles from './call_bars.module.css';
import {useOwnVoice} from './use_own_voice';
import {useParticipantAnnouncements} from './use_participant_announcements';
import {useSpeaker} from './use_speaker';
import {useVisibleBar} from './use_visible_bar';

/** The colour of the device's status bar during a call, which stays visible on all other screens. */
const CALL_COLOR = '#2b7a4b';

/**
 * Shown in every channel while the user is in a call. It names the speaker, and has buttons that mute or unmute the
 * user and open the call's screen. The device's status bar is green meanwhile. Screen readers read out when the call
 * begins, whether the user is muted, and who joins or leaves.
 */
export function CurrentCallBar() {
    const text = useText();
    const channelId = useSelector(getJoinedChannelId);
    const channelName = useSelector(state => getChannelNameWithTeam(state, channelId));
    const isConnected = useSelector(state => state.entities.calls.isConnected);
    const lastSpeakerId = useSpeaker(channelId);
    // While the call is connecting, a speaker who is already known is held back, so that the bar
    // says it is connecting instead of naming someone.
    const speakerId = isConnected ? lastSpeakerId : undefined;
    // Undefined without a speaker. The text below then depends on the connection: nobody is
    // talking, or the call is still connecting.
    const name = useSelector(state => speakerId && getDisplayName(state, speakerId));
    const {isUnmuted, toggle} = useOwnVoice();
    useParticipantAnnouncements();
    // An empty id means that the user is in no call. This has to stay above the early return, or
    // the bar would not be reported as hidden after the call.
    useVisibleBar('CURRENT_CALL_BAR_VISIBLE', channelId !== '');
    // An effect event reads the latest channel name and microphone state without being a
    // dependency of the effect. Otherwise each press of the mute button would announce the whole
    // call again.
    const announceCall = useEffectEvent(() => {
        const voice = text(isUnmuted ? 'mobile.calls.unmuted' : 'mobile.calls.muted');
        announce(`${text('mobile.calls.title')}: ${channelName}, ${voice}`);
    });
    // Runs again when the user switches to another call or when a lost connection is back, so both
    // are announced like a new call.
    useEffect(() => {
        if (channelId && isConnected) {
            announceCall();
        }
    }, [channelId, isConnected]);
    if (!channelId) {
        return null;
    }
    // Hands over the speaker of the moment of the press, which is undefined while the call is
    // connecting.
    const expand = () =>
        goToScreen('Call', {id: 'mobile.calls.title'}, {speakerId}, {background: '#000', topBar: {visible: false}});
    // The avatar gets a fixed volume of 0.5 for a speaker and 0 for none, not a measured one, and
    // no `muted`, so it has no badge. On the mute button, the icon shows the present state, but
    // the label names what a press does.
    return (
        <div className={concatStyles('themed', styles.current)} data-testid="current_call_bar">
            <ThemedStatusBar headerColor={CALL_COLOR} />
            <button
                type="button"
                className={styles.expand}
                aria-description={text('mobile.calls.expand')}
                onClick={expand}
            >
                <CallAvatar userId={speakerId} volume={speakerId ? 0.5 : 0} />
                <span className="row-text">
                    <strong className="line">
                        {name ? (
                            <IntlText id="mobile.calls.talking" values={{name}} />
                        ) : (
                            <IntlText
                                id={isConnected ? 'mobile.calls.no_one_talking' : 'mobile.offlineIndicator.connecting'}
                            />
                        )}
                    </strong>
                    <small className="line">~{channelName}</small>
                </span>
                <OrvicIcon name="arrow-expand" />
            </button>
            <IconButton
                icon={isUnmuted ? 'microphone' : 'microphone-off'}
                label={text(isUnmuted ? 'mobile.calls.mute' : 'mobile.calls.unmute')}
                className={isUnmuted ? styles.live : undefined}
                onPress={toggle}
                testID="current_call_bar.mute"
            />
        </div>
    );
}
