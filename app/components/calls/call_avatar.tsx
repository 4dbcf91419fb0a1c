/*
 * Draws one participant of a call from its props alone. The same `volume` drives two things: it
 * goes to the stylesheet as a custom property, and any value above 0 makes the badge's label say
 * that the person is speaking.
 */
import type {CSSProperties} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './call_avatar.module.css';

interface Props {
    /** Without it, a placeholder is shown. */
    userId?: string;
    /** From 0 to 1. */
    volume: number;
    /**
     * False and undefined differ: false shows the badge of an open microphone, undefined shows
     * none.
     */
    muted?: boolean;
    size?: 'm' | 'l';
}

const SIZES_PX = {m: 40, l: 72};

/**
 * `muted` wins over `isTalking`: a muted participant with a volume of 0.4 is still labelled as
 * muted.
 */
function MicrophoneBadge({muted, isTalking}: {muted: boolean; isTalking: boolean}) {
    const text = useText();
    const unmuted = isTalking ? 'mobile.calls.speaking' : 'mobile.calls.unmuted';
    return (
        <span
            role="img"
            aria-label={text(muted ? 'mobile.calls.muted' : unmuted)}
            className={concatStyles(styles.badge, !muted && styles.live)}
        >
            <OrvicIcon name={muted ? 'microphone-off' : 'microphone'} size={16} />
        </span>
    );
}

/**
 * A participant's picture with a halo, whose opacity is `volume`, and a microphone badge unless `muted` is undefined.
 */
export const CallAvatar = ({userId = '', volume, muted, size = 'm'}: Props) => (
    <span className={styles.avatar} style={{'--volume': volume} as CSSProperties}>
        <ProfilePicture userId={userId} size={SIZES_PX[size]} showStatus={false} />
        {muted !== undefined && <MicrophoneBadge muted={muted} isTalking={volume > 0} />}
    </span>
);
