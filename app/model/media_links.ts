import {Files} from '@/model/files/constants';

const IMAGE_ENDING = new RegExp(`[.=](?:${Files.IMAGE_TYPES.join('|')})$`);

/** Whether a link ends with the lower-case ending of an image format, before any "?". */
export const isImageLink = (link: string): boolean => IMAGE_ENDING.test(link.replace(/\?.*/s, ''));

const YOUTUBE_VIDEO =
    /https?:\/\/(?:www\.|m\.)?(?:youtube\.com\/(?:v\/|embed\/|watch(?:\/|.*v=)|user\/[^/]+\/u\/\d\/)|youtu\.be\/)/;

/** Whether the link leads to a video on YouTube, and not to another page there. */
export const isYoutubeLink = (link: string): boolean => YOUTUBE_VIDEO.test(link);

const YOUTUBE_IDS = [
    /youtube\.com\/watch\?\S*\bv=([\w-]{6,11})/,
    /youtube\.com\/embed\/([\w-]{6,11})/,
    /youtu\.be\/([\w-]{6,11})/,
];

/** Returns the id of a linked YouTube video. Empty for other links, and for rare forms such as `youtube.com/v/…`. */
export const getYouTubeVideoId = (link: string): string =>
    YOUTUBE_IDS.map(pattern => pattern.exec(link)?.[1]).find(Boolean) ?? '';

const VIDEO_START = /[?&\\](?:t|start|time_continue)=(?:(\d+)h)?(?:(\d+)m)?(\d+)s?/;

/** Returns the start time of a linked video in seconds: `?t=1m30s` gives 90. 0 if the link has none. */
export function getVideoStart(link: string): number {
    const [hours = 0, minutes = 0, seconds = 0] = (VIDEO_START.exec(link) ?? [])
        .slice(1)
        .map(part => Number(part ?? 0));
    return 3600 * hours + 60 * minutes + seconds;
}
