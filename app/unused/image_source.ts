import {type GlyphName, glyphs} from '@/components/icons/icon_glyphs';

/**
 * Returns an icon as the data URL of an SVG image, for places that can't render components, such as system
 * notifications.
 */
export function getImageSourceSync(name: GlyphName, size: number, color: string): string {
    const svg =
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" width="${size}" height="${size}" fill="${color}">` +
        `<path d="${glyphs[name]}"/></svg>`;
    return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/** `getImageSourceSync` for callers that expect a promise. */
export const getImageSource = async (...icon: Parameters<typeof getImageSourceSync>): Promise<string> =>
    getImageSourceSync(...icon);
