import sharp from 'sharp';
import type {StoredFile} from './db';

const COLORS = ['#1c58d9', '#0d6e6e', '#7a3e9d', '#b5462f', '#3d7a2e', '#8a5a00', '#a3285a', '#33557a'];

/** Draws the default profile picture: up to two initials, on a colour that depends on the id. */
export async function drawInitials(id: string, ...names: string[]): Promise<StoredFile> {
    // Other characters, such as control characters, could make the SVG invalid.
    const letters = names.flatMap(name => /[\p{L}\p{N}]/u.exec(name)?.[0].toUpperCase() ?? []);
    const seed = [...id].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128" width="128" height="128"><rect width="128" height="128" fill="${COLORS[seed % COLORS.length]}"/><text x="64" y="64" dy=".36em" fill="#fff" font-family="Open Sans, Roboto, sans-serif" font-size="56" font-weight="600" text-anchor="middle">${letters.slice(0, 2).join('')}</text></svg>`;
    // Not as SVG, because that takes browsers longer to draw than the rest of a message.
    return {content: await sharp(Buffer.from(svg)).png({palette: true}).toBuffer(), type: 'image/png'};
}
