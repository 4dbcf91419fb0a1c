import sharp, {type Sharp} from 'sharp';

/** Returns the SVG element for a shape in a colour. */
type Shape = (color: string) => string;

export interface Layer {
    /** Six hexadecimal digits. With `to`, the colour changes from top to bottom. */
    color: string;
    to?: string;
    shape: Shape;
    opacity?: number;
}

/** A shape that fills the whole picture. */
export const background: Shape = color => `<rect width="100%" height="100%" fill="${color}"/>`;

export const ellipse =
    (x: number, y: number, rx: number, ry: number): Shape =>
    color =>
        `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${color}"/>`;

export const circle = (x: number, y: number, radius: number): Shape => ellipse(x, y, radius, radius);

export const box =
    (left: number, top: number, width: number, height: number, corner = 0): Shape =>
    color =>
        `<rect x="${left}" y="${top}" width="${width}" height="${height}" rx="${corner}" fill="${color}"/>`;

/** A line with round ends. */
export const line =
    (x1: number, y1: number, x2: number, y2: number, width: number): Shape =>
    color =>
        `<path d="M${x1} ${y1}L${x2} ${y2}" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`;

const MAX_WIDTH = 4000;
const STEP_WIDTH = 8;

/** The area below a curve. `height` returns its distance from the top of the picture. */
export const areaBelow =
    (height: (x: number) => number): Shape =>
    color => {
        const points = Array.from(
            {length: MAX_WIDTH / STEP_WIDTH},
            (_, i) => `${i * STEP_WIDTH},${height(i * STEP_WIDTH).toFixed(1)}`,
        );
        return `<polygon points="0,${MAX_WIDTH} ${points.join(' ')} ${MAX_WIDTH},${MAX_WIDTH}" fill="${color}"/>`;
    };

function drawLayer({color, to, shape, opacity = 1}: Layer, i: number): string {
    const gradient = `<linearGradient id="g${i}" gradientUnits="userSpaceOnUse" x1="0" y1="0" x2="0" y2="100%"><stop stop-color="#${color}"/><stop offset="1" stop-color="#${to}"/></linearGradient>`;
    return `${to ? gradient : ''}<g opacity="${opacity}">${shape(to ? `url(#g${i})` : `#${color}`)}</g>`;
}

/** Draws layers on top of each other. */
export const paint = (width: number, height: number, layers: readonly Layer[]): Sharp =>
    sharp(
        Buffer.from(
            `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${layers.map(drawLayer).join('')}</svg>`,
        ),
    );
