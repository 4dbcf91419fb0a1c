import {decodeImage, redrawImage} from './redraw_image';

/**
 * Reduces a picture whose longer side exceeds the given number of pixels, and keeps its transparency. If the browser
 * can't decode the picture, it stays as it is.
 */
export async function shrinkPicture(picture: File, maxSide: number): Promise<File> {
    const image = await decodeImage(picture);
    const scale = image ? maxSide / Math.max(image.naturalWidth, image.naturalHeight) : 1;
    if (!image || scale >= 1) {
        return picture;
    }
    const type = picture.type === 'image/jpeg' ? 'image/jpeg' : 'image/png';
    const content = await redrawImage(image, {scale, type});
    return content ? new File([content], picture.name, {type}) : picture;
}
