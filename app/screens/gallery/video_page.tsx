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
    /** Whether the controls are visible. They are shown and hidden together with the bars of the gallery. */
    hasControls: boolean;
    onControls: (shown: boolean) => void;
    prepare: Prepare;
}

/** How long the controls stay visible during playback: after a touch, and after the start. */
const CONTROLS_MS = 1000;
const CONTROLS_AFTER_PLAY_MS = 250;

/** A video with its controls. Playback does not start by itself. */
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
    const showControlsBriefly = () => showControls(video.current?.paused ? undefined : CONTROLS_MS);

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
        // The element reports the error to `onError`.
        current.play().catch(() => undefined);
        showControls(CONTROLS_AFTER_PLAY_MS);
    };

    const seek = (seconds: number) => {
        setPosition(seconds);
        if (video.current) {
            video.current.currentTime = seconds;
        }
        showControlsBriefly();
    };

    const download = async () => {
        const copy = await prepare(file);
        if (copy) {
            playCopy(copy);
        }
    };

    const alertFailure = () => {
        showControls();
        Alert.alert(text('mobile.video_playback.failed_title'), text('mobile.video_playback.failed_description'), [
            {text: text('mobile.video_playback.download'), onPress: download},
            {text: text('mobile.alert_dialog.alertCancel'), style: 'cancel'},
        ]);
    };

    return (
        <>
            {/* biome-ignore lint/a11y/useMediaCaption: the videos of users have no captions */}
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
                onError={alertFailure}
            />
            <button
                type="button"
                className={styles.surface}
                tabIndex={-1}
                aria-label={name}
                onClick={showControlsBriefly}
            />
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
