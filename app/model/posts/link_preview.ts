import type {Size} from '@/model/files/images';
import {isRecord} from '@/utils/records';
import type {LinkMetadata, PostImage} from './types';

export interface LinkPicture extends Partial<Size> {
    uri: string;
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
const sizeOf = (value: unknown): number => (typeof value === 'number' && value > 0 ? value : 0);

/** Reads the texts of a link preview. Without a title, the link is used. */
export const readLinkPreview = ({site_name, title, url, description}: LinkMetadata, link: string) => ({
    siteName: textOf(site_name),
    title: textOf(title) || textOf(url) || link,
    description: textOf(description),
});

/**
 * Picks the picture with the size that is closest to the wanted one. `sent` is the server's list of pictures. `sizes`
 * are the sizes that the server has measured, by URL.
 */
export function pickPreviewImage(
    sent: unknown,
    wanted: Size,
    sizes: Record<string, PostImage | null> = {},
): LinkPicture | undefined {
    const pictures = (Array.isArray(sent) ? sent.filter(isRecord) : []).map(picture => ({
        uri: textOf(picture.secure_url) || textOf(picture.url),
        width: sizeOf(picture.width),
        height: sizeOf(picture.height),
    }));
    const distance = ({width, height}: Size) => Math.hypot(width - wanted.width, height - wanted.height);
    const [nearest] = pictures.filter(({uri}) => uri).sort((a, b) => distance(a) - distance(b));
    if (!nearest) {
        return undefined;
    }
    // Some servers store the size under another address than that in the metadata.
    const size = [sizes[nearest.uri], nearest, ...Object.values(sizes)].find(known => known?.width && known.height);
    return {uri: nearest.uri, width: size?.width, height: size?.height};
}
