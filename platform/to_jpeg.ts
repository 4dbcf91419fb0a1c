/** The largest canvas of an iPhone, in pixels. A larger one stays empty. */
const MAX_PIXELS = 4096 * 4096;

/**
 * Converts an image to a JPEG of the given quality, from 0 to 1, and reduces a very large one. Returns null if the browser
 * can't decode the image.
 */
export async function toJpeg(content: Blob, quality?: number): Promise<Blob | null> {
    const url = URL.createObjectURL(content);
    try {
        const image = new Image();
        image.src = url;
        await image.decode();
        const {naturalWidth, naturalHeight} = image;
        const scale = Math.min(1, Math.sqrt(MAX_PIXELS / (naturalWidth * naturalHeight)));
        const canvas = document.createElement('canvas');
        canvas.width = Math.floor(scale * naturalWidth);
        canvas.height = Math.floor(scale * naturalHeight);
        canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
        return await new Promise(resolve => canvas.toBlob(resolve, 'image/jpeg', quality));
    } catch {
        return null;
    } finally {
        URL.revokeObjectURL(url);
    }
}
