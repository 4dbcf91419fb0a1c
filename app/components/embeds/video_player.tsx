import {useEffect, useEffectEvent, useRef} from 'react';
import {getVideoStart, getYouTubeVideoId} from '@/model/media_links';
import {parseJson} from '@/utils/json';
import styles from './embeds.module.css';

interface Props {
    link: string;
    /** Called with the player's error code, such as 150 for a video that may not be played on other websites. */
    onError: (code: unknown) => void;
}

/** The messages after which the player reports its errors to this page. */
const SUBSCRIPTION = [{event: 'listening'}, {event: 'command', func: 'addEventListener', args: ['onError']}];

/** Plays a linked video from its start time, in the frame that the video service offers for that. */
export function VideoPlayer({link, onError}: Props) {
    const frame = useRef<HTMLIFrameElement>(null);
    const reportError = useEffectEvent(onError);
    useEffect(() => {
        const receive = ({source, data}: MessageEvent) => {
            const isFromPlayer = source !== null && source === frame.current?.contentWindow;
            const message = isFromPlayer ? parseJson<{event?: string; info?: unknown}>(String(data)) : undefined;
            if (message?.event === 'onError') {
                reportError(message.info);
            }
        };
        addEventListener('message', receive);
        return () => removeEventListener('message', receive);
    }, []);

    const subscribe = () => {
        for (const message of SUBSCRIPTION) {
            frame.current?.contentWindow?.postMessage(JSON.stringify({...message, id: 1, channel: 'widget'}), '*');
        }
    };
    const options = new URLSearchParams({
        autoplay: '1',
        playsinline: '1',
        enablejsapi: '1',
        start: String(getVideoStart(link)),
        origin: location.origin,
    });
    return (
        <iframe
            ref={frame}
            className={styles.player}
            src={`https://www.youtube-nocookie.com/embed/${getYouTubeVideoId(link)}?${options}`}
            title={link}
            allow="autoplay; encrypted-media; fullscreen; picture-in-picture"
            onLoad={subscribe}
        />
    );
}
