import {decodeImage, redrawImage} from './redraw_image';

/** The largest canvas of an iPhone, in pixels. A larger one stays empty. */
const MAX_PIXELS = 4096 * 4096;

/**
 * Converts an image to a JPEG of the given quality, from 0 to 1, and reduces a very large one. Returns null if the browser
 * can't decode the image.
 */
export async function toJpeg(content: Blob, quality?: number): Promise<Blob | null> {
    const image = await decodeImage(content);
    if (!image) {
        return null;
    }
    const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (image.naturalWidth * image.naturalHeight)));
    return redrawImage(image, {scale, type: 'image/jpeg', quality});
}
