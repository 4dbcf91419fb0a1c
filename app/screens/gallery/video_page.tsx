import {type CSSProperties, useEffect, useRef, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import type {AnyFile} from '@/model/files/files';
import {Alert} from '@/navigation/alert';
import {formatPlayingTime} from '@/utils/playing_time';
import type {Prepare} from './use_preparation';
import {useVideoSource} from './use_video_source';
import styles from './video_page.module.css';

interface Props {
    file: AnyFile;
    /** They come and go with the gallery's bars. */
    hasControls: boolean;
    onControls: (shown: boolean) => void;
    prepare: Prepare;
}

/** For how many milliseconds the controls stay while the video plays: after a touch, and after it was set going. */
const STAY = 1000;
const STAY_AFTER_PLAY = 250;

/** A video with its controls. It waits until the user sets it going. */
export function VideoPage({file, hasControls, onControls, prepare}: Props) {
    const text = useText();
    const {name} = file;
    const video = useRef<HTMLVideoElement>(null);
    const timer = useRef(0);
    const {source, playCopy} = useVideoSource(file);
    const [isPlaying, setPlaying] = useState(false);
    const [position, setPosition] = useState(0);
    const [length, setLength] = useState(0);
    useEffect(() => () => window.clearTimeout(timer.current), []);

    const showControls = (milliseconds?: number) => {
        window.clearTimeout(timer.current);
        onControls(true);
        if (milliseconds !== undefined) {
            timer.current = window.setTimeout(() => onControls(false), milliseconds);
        }
    };
    const wake = () => showControls(video.current?.paused ? undefined : STAY);

    const playOrPause = () => {
        const {current} = video;
        if (!current?.paused) {
            current?.pause();
            showControls();
            return;
        }
        if (current.error) {
            current.load();
        }
        // Whatever keeps it from playing, the element tells as an error.
        current.play().catch(() => undefined);
        showControls(STAY_AFTER_PLAY);
    };

    const seek = (seconds: number) => {
        setPosition(seconds);
        if (video.current) {
            video.current.currentTime = seconds;
        }
        wake();
    };

    const download = async () => {
        const copy = await prepare(file);
        if (copy) {
            playCopy(copy);
        }
    };

    const fail = () => {
        showControls();
        Alert.alert(text('mobile.video_playback.failed_title'), text('mobile.video_playback.failed_description'), [
            {text: text('mobile.video_playback.download'), onPress: download},
            {text: text('mobile.alert_dialog.alertCancel'), style: 'cancel'},
        ]);
    };

    return (
        <>
            {/* biome-ignore lint/a11y/useMediaCaption: what people film has no captions */}
            <video
                ref={video}
                src={source}
                className={styles.video}
                playsInline
                preload="metadata"
                onPlay={() => setPlaying(true)}
                onPause={() => setPlaying(false)}
                onLoadedMetadata={({currentTarget}) => setLength(currentTarget.duration)}
                onTimeUpdate={({currentTarget}) => setPosition(currentTarget.currentTime)}
                onEnded={() => seek(0)}
                onError={fail}
            />
            <button type="button" className={styles.surface} tabIndex={-1} aria-label={name} onClick={wake} />
            <div className={styles.controls} data-shown={hasControls || undefined} inert={!hasControls}>
                <button
                    type="button"
                    className={styles.play}
                    aria-label={name}
                    aria-pressed={isPlaying}
                    onClick={playOrPause}
                >
                    <OrvicIcon name={isPlaying ? 'pause' : 'play'} size={72} />
                </button>
                <div className={styles.progress}>
                    <time>{formatPlayingTime(position)}</time>
                    <time>{formatPlayingTime(length)}</time>
                    <input
                        type="range"
                        min={0}
                        max={Math.floor(length)}
                        value={Math.floor(position)}
                        style={{'--played': `${length ? (100 * position) / length : 0}%`} as CSSProperties}
                        aria-label={name}
                        aria-valuetext={formatPlayingTime(position)}
                        onChange={event => seek(event.target.valueAsNumber)}
                    />
                </div>
            </div>
        </>
    );
}
