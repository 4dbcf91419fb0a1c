/** Returns undefined if the browser can't decode the image. */
export async function decodeImage(content: Blob): Promise<HTMLImageElement | undefined> {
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

interface Output {
    /** The new size divided by the old one. */
    scale: number;
    type: 'image/jpeg' | 'image/png';
    /** From 0 to 1, for a JPEG. */
    quality?: number;
}

/** Converts an image to another size or format. Returns null if the browser lacks the memory. */
export function redrawImage(image: HTMLImageElement, {scale, type, quality}: Output): Promise<Blob | null> {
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
