import type {CSSProperties} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {formatPlayingTime} from '@/utils/playing_time';
import styles from './video_page.module.css';

interface Props {
    /** The name of the video, for screen readers. */
    name?: string;
    isShown: boolean;
    isPlaying: boolean;
    /** In seconds, like the duration. */
    position: number;
    duration: number;
    onPlayOrPause: () => void;
    onSeek: (position: number) => void;
}

/** The play button, and the bar that shows and changes the position. */
export const VideoControls = ({name, isShown, isPlaying, position, duration, onPlayOrPause, onSeek}: Props) => (
    <div className={styles.controls} data-shown={isShown || undefined} inert={!isShown}>
        <button
            type="button"
            className={styles.play}
            aria-label={name}
            aria-pressed={isPlaying}
            onClick={onPlayOrPause}
        >
            <OrvicIcon name={isPlaying ? 'pause' : 'play'} size={72} />
        </button>
        <div className={styles.progress}>
            <time>{formatPlayingTime(position)}</time>
            <time>{formatPlayingTime(duration)}</time>
            <input
                type="range"
                min={0}
                max={Math.floor(duration)}
                value={Math.floor(position)}
                style={{'--played': `${duration ? (100 * position) / duration : 0}%`} as CSSProperties}
                aria-label={name}
                aria-valuetext={formatPlayingTime(position)}
                onChange={event => onSeek(event.target.valueAsNumber)}
            />
        </div>
    </div>
);
