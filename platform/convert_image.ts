/** Returns undefined if the browser can't decode the image. */
async function decodeImage(content: Blob): Promise<HTMLImageElement | undefined> {
    const url = URL.createObjectURL(content);
    try {
        const image = new Image();
        image.src = url;
        await image.decode();
        return image;
    } catch {
        return undefined;
    } finally {
        URL.revokeObjectURL(url);
    }
}

/**
 * Whether the page gets random colours in place of what it draws. Firefox does that if the user has chosen to be
 * protected from fingerprinting.
 */
export function hidesDrawings(): boolean {
    const pen = document.createElement('canvas').getContext('2d');
    // Nothing is drawn. Other browsers may change the zeros a little, which nobody sees in a picture.
    return pen?.getImageData(0, 0, 1, 1).data.some(value => value > 8) ?? false;
}

interface Output {
    /** The new size divided by the old one. */
    scale: number;
    type: 'image/jpeg' | 'image/png';
    /** From 0 to 1, for a JPEG. */
    quality?: number;
}

/** Converts an image to another size or format. Returns null if the browser lacks the memory, or hides the result. */
async function redrawImage(image: HTMLImageElement, {scale, type, quality}: Output): Promise<Blob | null> {
    if (hidesDrawings()) {
        return null;
    }
    const canvas = document.createElement('canvas');
    canvas.width = Math.floor(scale * image.naturalWidth);
    canvas.height = Math.floor(scale * image.naturalHeight);
    const pen = canvas.getContext('2d');
    if (pen) {
        pen.imageSmoothingQuality = 'high';
        pen.drawImage(image, 0, 0, canvas.width, canvas.height);
    }
    return new Promise(resolve => canvas.toBlob(resolve, type, quality));
}

/** The largest canvas of an iPhone, in pixels. A larger one stays empty. */
const MAX_PIXELS = 4096 * 4096;

/**
 * Converts an image to a JPEG of the given quality, from 0 to 1, and reduces a very large one. Returns null if the browser
 * can't convert the image.
 */
export async function toJpeg(content: Blob, quality?: number): Promise<Blob | null> {
    const image = await decodeImage(content);
    if (!image) {
        return null;
    }
    const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (image.naturalWidth * image.naturalHeight)));
    return redrawImage(image, {scale, type: 'image/jpeg', quality});
}

/**
 * Reduces a picture whose longer side exceeds the given number of pixels, and keeps its transparency. If the browser
 * can't convert the picture, it stays as it is.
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
