import sharp, {type Sharp} from 'sharp';
import type {PostImage} from '@/model/posts/types';
import type {StoredFile} from './db';

export interface ExaminedImage extends PostImage {
    /** Base64 data of a picture so small that it travels with the record of the large one. */
    miniPreview: string;
}

/** Vector pictures can hold scripts and have no size of their own, so they count as documents. */
const FORMATS = ['jpeg', 'png', 'gif', 'webp', 'tiff', 'avif'];

const SIZES = {mini: 16, thumbnail: 160, preview: 1600} as const;

const shrink = (content: Uint8Array, size: keyof typeof SIZES): Sharp =>
    sharp(content).autoOrient().resize(SIZES[size], SIZES[size], {fit: 'inside', withoutEnlargement: true});

/** Nothing for files that are no pictures, or are broken. */
export async function examineImage(content: Uint8Array): Promise<ExaminedImage | undefined> {
    try {
        const {format, pages, autoOrient} = await sharp(content).metadata();
        if (!FORMATS.includes(format)) {
            return undefined;
        }
        const mini = await shrink(content, 'mini').flatten({background: '#fff'}).jpeg().toBuffer();
        return {...autoOrient, format, frame_count: pages ?? 0, miniPreview: mini.toString('base64')};
    } catch {
        return undefined;
    }
}

/** Keeps what a picture lets shine through, which JPEG would not. */
export const previewOf = async ({content}: StoredFile, size: 'thumbnail' | 'preview'): Promise<StoredFile> => ({
    content: await shrink(content, size).webp().toBuffer(),
    type: 'image/webp',
});
