import {shareFile} from '@platform/share_file';
import {type SyntheticEvent, useEffect, useRef, useState} from 'react';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useText} from '@/i18n/use_text';
import type {AnyFile} from '@/model/files/files';
import {Alert} from '@/navigation/alert';
import {useSelector} from '@/store/react';
import {canDownloadFilesOnMobile} from '@/store/selectors/config';
import type {Prepare} from './use_preparation';
import {useVideoSource} from './use_video_source';
import {VideoControls} from './video_controls';
import styles from './video_page.module.css';

interface Props {
    file: AnyFile;
    /** The controls are shown and hidden together with the bars of the gallery. */
    areControlsShown: boolean;
    onToggleControls: (areShown: boolean) => void;
    prepare: Prepare;
}

/** How long the controls stay visible during playback. */
const CONTROLS_AFTER_TOUCH_MS = 1000;
const CONTROLS_AFTER_PLAY_MS = 250;

/** Returns a function that shows the controls. With a time, they are hidden again after it. */
function useShowControls(onToggleControls: Props['onToggleControls']) {
    const timer = useRef(0);
    useEffect(() => () => window.clearTimeout(timer.current), []);
    return (milliseconds?: number) => {
        window.clearTimeout(timer.current);
        onToggleControls(true);
        if (milliseconds !== undefined) {
            timer.current = window.setTimeout(() => onToggleControls(false), milliseconds);
        }
    };
}

/** Follows the playback of the video element that gets the event handlers. */
function usePlayback() {
    const [isPlaying, setPlaying] = useState(false);
    /** Whether the playback waits for data, as on a slow line. */
    const [isWaiting, setWaiting] = useState(false);
    const [position, setPosition] = useState(0);
    /** 0 until it is known. The recordings of many browsers don't store it. */
    const [duration, setDuration] = useState(0);
    /** Without one, there is only sound. Some browsers can't decode the pictures that iPhones record. */
    const [hasPicture, setHasPicture] = useState(true);
    const playbackHandlers = {
        onLoadedMetadata: ({currentTarget: {videoWidth}}: SyntheticEvent<HTMLVideoElement>) =>
            setHasPicture(videoWidth > 0),
        onPlay: () => setPlaying(true),
        onPause: () => setPlaying(false),
        onWaiting: () => setWaiting(true),
        onPlaying: () => setWaiting(false),
        onDurationChange: ({currentTarget: {duration}}: SyntheticEvent<HTMLVideoElement>) =>
            setDuration(Number.isFinite(duration) ? duration : 0),
        onTimeUpdate: ({currentTarget}: SyntheticEvent<HTMLVideoElement>) => setPosition(currentTarget.currentTime),
    };
    return {
        isPlaying,
        isWaiting: isPlaying && isWaiting,
        position,
        duration,
        hasPicture,
        setPosition,
        playbackHandlers,
    };
}

/**
 * A video with its controls. Playback does not start by itself. If it fails, an alert offers to download the video and
 * play the copy, or to save the copy if that has failed.
 */
export function VideoPage({file, areControlsShown, onToggleControls, prepare}: Props) {
    const text = useText();
    const {name} = file;
    const video = useRef<HTMLVideoElement>(null);
    const canDownload = useSelector(canDownloadFilesOnMobile);
    const {source, hasCopy, playCopy} = useVideoSource(file);
    const {isPlaying, isWaiting, position, duration, hasPicture, setPosition, playbackHandlers} = usePlayback();
    const showControls = useShowControls(onToggleControls);
    const showControlsBriefly = () => showControls(video.current?.paused ? undefined : CONTROLS_AFTER_TOUCH_MS);

    const playOrPause = () => {
        const {current} = video;
        if (!current?.paused) {
            current?.pause();
            showControls();
            return;
        }
        if (current.error) {
            const {currentTime} = current;
            current.load();
            current.currentTime = currentTime;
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
        if (copy && hasCopy) {
            // This browser can't play the copy, but another app may.
            await shareFile(copy);
        } else if (copy) {
            playCopy(copy);
        }
    };

    const alertFailure = () => {
        video.current?.pause();
        showControls();
        const canHelp = !hasCopy || canDownload;
        Alert.alert(text('mobile.video_playback.failed_title'), text('mobile.video_playback.failed_description'), [
            ...(canHelp ? [{text: text('mobile.video_playback.download'), onPress: download}] : []),
            {text: text('mobile.alert_dialog.alertCancel'), style: 'cancel' as const},
        ]);
    };

    return (
        <>
            <video
                ref={video}
                src={source}
                className={styles.video}
                playsInline
                preload="metadata"
                {...playbackHandlers}
                onEnded={() => seek(0)}
                onError={alertFailure}
            />
            {!hasPicture && <p className={styles.unsupported}>{text('gallery.unsuppored')}</p>}
            {isWaiting && !areControlsShown && (
                <div className={styles.waiting}>
                    <LoadingSpinner />
                </div>
            )}
            <button type="button" className={styles.surface} tabIndex={-1} aria-hidden onClick={showControlsBriefly} />
            <VideoControls
                name={name}
                isShown={areControlsShown}
                isPlaying={isPlaying}
                position={position}
                duration={duration}
                onFocus={showControlsBriefly}
                onPlayOrPause={playOrPause}
                onSeek={seek}
            />
        </>
    );
}
