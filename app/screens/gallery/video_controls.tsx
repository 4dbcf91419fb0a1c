import type {CSSProperties} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import {formatPlayingTime} from '@/utils/playing_time';
import styles from './video_page.module.css';

interface Props {
    /** The name of the video, for screen readers. */
    name?: string;
    isShown: boolean;
    isPlaying: boolean;
    /** In seconds. */
    position: number;
    /** In seconds. 0 if it isn't known. */
    duration: number;
    /** Called when a key or a screen reader reaches the controls, which works also while they are hidden. */
    onFocus: () => void;
    onPlayOrPause: () => void;
    onSeek: (position: number) => void;
}

/** The play button, and the bar that shows and changes the position. */
export const VideoControls = ({
    name,
    isShown,
    isPlaying,
    position,
    duration,
    onFocus,
    onPlayOrPause,
    onSeek,
}: Props) => {
    const text = useText();
    const value = Math.floor(position);
    const max = Math.floor(duration);
    return (
        <div className={styles.controls} data-shown={isShown || undefined}>
            <button
                type="button"
                className={styles.play}
                aria-label={text('mobile.video_playback.play', {name})}
                aria-pressed={isPlaying}
                onFocus={onFocus}
                onClick={onPlayOrPause}
            >
                <OrvicIcon name={isPlaying ? 'pause' : 'play'} size={72} />
            </button>
            <div className={styles.progress}>
                <time>{formatPlayingTime(position)}</time>
                {duration > 0 && <time>{formatPlayingTime(duration)}</time>}
                <input
                    type="range"
                    min={0}
                    max={max}
                    value={value}
                    style={{'--played': `${max && (100 * value) / max}%`} as CSSProperties}
                    aria-label={name}
                    aria-valuetext={formatPlayingTime(position)}
                    onFocus={onFocus}
                    onChange={event => onSeek(event.target.valueAsNumber)}
                />
            </div>
        </div>
    );
};
