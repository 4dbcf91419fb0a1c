import {windowSize} from '@platform/device';
import {DeviceTypes} from '@/model/device';
import type {PostImage} from '@/model/posts/types';

/** In pixels, where no taller viewport is given. */
export const IMAGE_MAX_HEIGHT = 350;
export const IMAGE_MIN_DIMENSION = 16;
/** Pixels of all frames together: a small file can need more memory than a phone has. */
export const MAX_GIF_SIZE = 100 * 1024 * 1024;
export const VIEWPORT_IMAGE_OFFSET = 70;
export const VIEWPORT_IMAGE_REPLY_OFFSET = 11;

export interface Size {
    width: number;
    height: number;
}

/** The width that a post leaves for an image, also beside the channel sidebar. */
export function getViewPortWidth(isReplyPost: boolean, hasSidebar = false): number {
    const {width, height} = windowSize();
    const contentWidth = width - (hasSidebar ? DeviceTypes.TABLET_WIDTH : 0);
    return Math.min(contentWidth, height) - VIEWPORT_IMAGE_OFFSET - (isReplyPost ? VIEWPORT_IMAGE_REPLY_OFFSET : 0);
}

/** Fits an image into a viewport. It keeps its shape, and stays large enough to be tapped where that allows. */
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

/** The size of an image in a message: what was written beside it, completed from its real size. */
export function getMarkdownImageSize(written?: Partial<Size> | null, real?: Partial<Size> | null): Size {
    const known = real?.width && real.height ? {width: real.width, height: real.height} : undefined;
    const {width, height} = written ?? {};
    if (width) {
        return {width, height: height || (known ? width * (known.height / known.width) : width)};
    }
    if (height) {
        return {width: known ? height * (known.width / known.height) : height, height};
    }
    const side = getViewPortWidth(false);
    return known ?? {width: side, height: side};
}

export const isGifTooLarge = (image?: PostImage | null): boolean =>
    image?.format === 'gif' && image.width * image.height * (image.frame_count || 1) > MAX_GIF_SIZE;
