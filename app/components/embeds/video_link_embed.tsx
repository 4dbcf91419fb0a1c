/*
 * Shows a still picture with a play icon and, on a press, either swaps it for the player or opens
 * the link. `isPlaying` switches between the two views: a press sets it, and an error from the
 * player clears it again, which brings the picture back along with an alert. The video's id, read
 * from the link, decides whether playing in place is possible and supplies the picture if the post
 * has none.
 */
import {useState} from 'react';
import {tell} from '@/alerts/alerts';
import {openLink} from '@/alerts/open_link';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {ProgressiveImage} from '@/components/images/progressive_image';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {getVideoStart, getYouTubeVideoId} from '@/model/media_links';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {generateId} from '@/utils/generate_id';
import styles from './embeds.module.css';
import type {EmbedProps} from './post_embed';
import {VideoPlayer} from './video_player';

/** Converts the start time of a link to the parameter `t`, the only one that the video's page supports. */
function normalizeStartTime(link: string): string {
    const start = getVideoStart(link);
    // A start of 0 needs no parameter, so the link stays as it is. The second check is needed
    // because `new URL` throws on an address it can't parse.
    if (!start || !URL.canParse(link)) {
        return link;
    }
    const url = new URL(link);
    // Replaces an existing `t` and keeps the other parameters: with a start of 90,
    // `?v=abc&t=1m30s` becomes `?v=abc&t=90`.
    url.searchParams.set('t', String(start));
    return url.href;
}

/**
 * The preview image of a linked video. A press plays the video in its place if the server has a key for that, and opens
 * the link otherwise.
 */
export function VideoLinkEmbed({post, link}: EmbedProps) {
    const canPlay = useSelector(state => Boolean(getConfig(state).GoogleDeveloperKey && getYouTubeVideoId(link)));
    const [isPlaying, setPlaying] = useState(false);
    // `generateId` is passed, not called, so React runs it for the first render only and the
    // picture keeps its id.
    const [id] = useState(generateId);
    const [broken, setBroken] = useBrokenImage();
    // Takes the first image in the post's metadata. The default address applies only if there is
    // no image at all.
    const [picture = `https://img.youtube.com/vi/${getYouTubeVideoId(link)}/hqdefault.jpg`] = Object.keys(
        post.metadata?.images ?? {},
    );
    if (isPlaying) {
        const showError = (code: unknown) => {
            // Unmounts the player, so another press starts a new one.
            setPlaying(false);
            tell({
                title: 'mobile.youtube_playback_error.title',
                text: 'mobile.youtube_playback_error.description',
                values: {details: String(code)},
            });
        };
        return <VideoPlayer link={link} onError={showError} />;
    }

    // Shared by both branches below, so the icon remains when the picture fails to load.
    const playIcon = (
        <span className={styles.play}>
            <OrvicIcon name="play" />
        </span>
    );
    return (
        <FeedbackTouchable
            type="opacity"
            className={styles.video}
            aria-label={link}
            onPress={() => (canPlay ? setPlaying(true) : openLink(normalizeStartTime(link)))}
        >
            {broken !== undefined ? (
                <span className={styles.videoPicture}>{playIcon}</span>
            ) : (
                <ProgressiveImage
                    id={id}
                    isBackgroundImage
                    imageUri={picture}
                    className={styles.videoPicture}
                    onError={() => setBroken(picture)}
                >
                    {playIcon}
                </ProgressiveImage>
            )}
        </FeedbackTouchable>
    );
}
