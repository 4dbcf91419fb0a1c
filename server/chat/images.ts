import sharp, {type Sharp} from 'sharp';
import type {PostImage} from '@/model/posts/types';
import type {StoredFile} from './db';
import {MAX_PREVIEWED_PIXELS} from './limits';

export interface ImageInfo extends PostImage {
    /** A tiny version of the picture in base64, which clients get with the file's record. */
    miniPreview: string;
}

/** The formats that get a preview. Vector pictures get none: they can contain scripts, and may have no size. */
const PREVIEWED_FORMATS = ['jpeg', 'png', 'gif', 'webp', 'tiff', 'avif'];

const MAX_SIDES_PX = {mini: 16, thumbnail: 160, profile: 512, preview: 1600} as const;

/** Throws for formats without a preview, and for broken and other files. */
async function readMetadata(content: Uint8Array) {
    const metadata = await sharp(content, {limitInputPixels: false}).metadata();
    // `sharp` names the container format of AVIF, which other pictures have, too.
    const format = metadata.compression === 'av1' ? 'avif' : metadata.format;
    if (!PREVIEWED_FORMATS.includes(format)) {
        throw new Error(`Pictures in the format ${format} have no preview.`);
    }
    return {...metadata, format};
}

const resize = (content: Uint8Array, size: keyof typeof MAX_SIDES_PX): Sharp =>
    sharp(content, {limitInputPixels: MAX_PREVIEWED_PIXELS})
        .autoOrient()
        .resize(MAX_SIDES_PX[size], MAX_SIDES_PX[size], {fit: 'inside', withoutEnlargement: true});

/** Returns the number of pixels of a BMP picture, which `sharp` can't read. 0 for other files. */
function countBitmapPixels(content: Buffer): number {
    if (content.length < 26 || content.toString('latin1', 0, 2) !== 'BM') {
        return 0;
    }
    const hasShortHeader = content.readUInt32LE(14) === 12;
    return hasShortHeader
        ? content.readUInt16LE(18) * content.readUInt16LE(20)
        : Math.abs(content.readInt32LE(18) * content.readInt32LE(22));
}

/** Returns the number of pixels of a picture. 0 for vector pictures, and for broken and other files. */
export async function countPixels(content: Buffer): Promise<number> {
    try {
        const {width, height} = await readMetadata(content);
        return width * height;
    } catch {
        return countBitmapPixels(content);
    }
}

/**
 * Returns the size and a tiny version of a picture. Undefined for vector pictures, very large or broken pictures and
 * other files.
 */
export async function readImageInfo(content: Uint8Array): Promise<ImageInfo | undefined> {
    try {
        const {format, pages, autoOrient} = await readMetadata(content);
        const mini = await resize(content, 'mini').flatten({background: '#fff'}).jpeg().toBuffer();
        return {...autoOrient, format, frame_count: pages ?? 0, miniPreview: mini.toString('base64')};
    } catch {
        return undefined;
    }
}

type PreviewSize = 'thumbnail' | 'preview';

const previews = new WeakMap<StoredFile, Partial<Record<PreviewSize, Promise<StoredFile>>>>();

async function convert({content}: StoredFile, size: PreviewSize | 'profile'): Promise<StoredFile> {
    return {content: await resize(content, size).webp().toBuffer(), type: 'image/webp'};
}

/**
 * Converts the first frame of a picture to WebP, which keeps transparency. Shrinks it if it exceeds the given size.
 * Keeps the result as long as the picture.
 */
export function getPreview(picture: StoredFile, size: PreviewSize): Promise<StoredFile> {
    const kept = previews.get(picture) ?? {};
    previews.set(picture, kept);
    kept[size] ??= convert(picture, size);
    return kept[size];
}

/** Returns a profile picture, shrunk if it is large. BMP pictures, which `sharp` can't read, and broken ones stay. */
export async function shrinkProfilePicture(picture: StoredFile): Promise<StoredFile> {
    try {
        const {width, height} = await readMetadata(picture.content);
        return Math.max(width, height) > MAX_SIDES_PX.profile ? await convert(picture, 'profile') : picture;
    } catch {
        return picture;
    }
}
