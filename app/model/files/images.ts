import {DeviceTypes} from '@/model/device';
import type {PostImage} from '@/model/posts/types';

/** The maximum height of an image in pixels, unless the caller passes another one. */
export const IMAGE_MAX_HEIGHT = 350;
export const IMAGE_MIN_DIMENSION = 16;
/** The maximum number of pixels in all frames together. A small file can need more memory than a phone has. */
export const MAX_GIF_SIZE = 100 * 1024 * 1024;
/** The part of a post's width that its images can't use, in pixels. Replies also lose the next one. */
export const VIEWPORT_IMAGE_OFFSET = 70;
export const VIEWPORT_IMAGE_REPLY_OFFSET = 11;

export interface Size {
    width: number;
    height: number;
}

/** The maximum width of an image in a post. Based on the shorter side of the window. */
export function getViewPortWidth(isReplyPost: boolean, hasSidebar: boolean, {width, height}: Size): number {
    const sidebarWidth = hasSidebar ? DeviceTypes.TABLET_WIDTH : 0;
    const replyOffset = isReplyPost ? VIEWPORT_IMAGE_REPLY_OFFSET : 0;
    return Math.min(width, height) - VIEWPORT_IMAGE_OFFSET - sidebarWidth - replyOffset;
}

/**
 * Fits an image into a viewport and keeps its proportions. Small images are enlarged so that they can be tapped. An
 * image of unknown size gets that of the viewport. Without `viewPortWidth`, the width is 0.
 */
export function calculateDimensions(
    height: number | undefined,
    width: number | undefined,
    viewPortWidth = 0,
    viewPortHeight = 0,
): Size {
    if (!height || !width) {
        return {height: viewPortHeight, width: viewPortWidth};
    }
    const byWidth = (fitted: number) => ({height: fitted * (height / width), width: fitted});
    const byHeight = (fitted: number) => ({height: fitted, width: fitted * (width / height)});
    const tallest = viewPortHeight || IMAGE_MAX_HEIGHT;

    let size: Size = {height, width};
    if (width > viewPortWidth) {
        size = byWidth(viewPortWidth);
    } else if (width < IMAGE_MIN_DIMENSION) {
        size = byWidth(IMAGE_MIN_DIMENSION);
    }
    if (size.height > tallest) {
        return byHeight(tallest);
    }
    const raised = byHeight(IMAGE_MIN_DIMENSION);
    return size.height < IMAGE_MIN_DIMENSION && raised.width <= viewPortWidth ? raised : size;
}

/**
 * Returns the size of an image in a message: the size given in the Markdown, completed in the actual proportions, or
 * else the actual size. If that is unknown, a missing side gets the length of the given one. Without either, the image
 * is a square of `viewPortWidth`.
 */
export function getMarkdownImageSize(
    specified: Partial<Size> | null | undefined,
    actual: Partial<Size> | null | undefined,
    viewPortWidth: number,
): Size {
    const known = actual?.width && actual.height ? {width: actual.width, height: actual.height} : undefined;
    const {width, height} = specified ?? {};
    if (width) {
        return {width, height: height || (known ? width * (known.height / known.width) : width)};
    }
    if (height) {
        return {width: known ? height * (known.width / known.height) : height, height};
    }
    return known ?? {width: viewPortWidth, height: viewPortWidth};
}

/** Whether a GIF needs too much memory to be shown. False for other images. */
export const isGifTooLarge = (image?: PostImage | null): boolean =>
    image?.format === 'gif' && image.width * image.height * (image.frame_count || 1) > MAX_GIF_SIZE;
