import {encodePng} from './png';

/** How far a point lies outside a shape, in pixels and never too much; below 0 inside. */
type Shape = (x: number, y: number) => number;

export interface Layer {
    /** Six hexadecimal digits; a second colour makes a gradient from top to bottom. */
    color: string;
    to?: string;
    shape: Shape;
    opacity?: number;
}

export const everywhere: Shape = () => Number.NEGATIVE_INFINITY;

export const circle =
    (cx: number, cy: number, radius: number): Shape =>
    (x, y) =>
        Math.hypot(x - cx, y - cy) - radius;

export const ellipse =
    (cx: number, cy: number, rx: number, ry: number): Shape =>
    (x, y) =>
        (Math.hypot((x - cx) / rx, (y - cy) / ry) - 1) * Math.min(rx, ry);

export const box =
    (left: number, top: number, width: number, height: number, corner = 0): Shape =>
    (x, y) => {
        const dx = Math.abs(x - left - width / 2) - width / 2 + corner;
        const dy = Math.abs(y - top - height / 2) - height / 2 + corner;
        return Math.hypot(Math.max(dx, 0), Math.max(dy, 0)) + Math.min(Math.max(dx, dy), 0) - corner;
    };

/** A line with round ends. */
export const line =
    (x1: number, y1: number, x2: number, y2: number, width: number): Shape =>
    (x, y) => {
        const [dx, dy] = [x2 - x1, y2 - y1];
        const along = Math.min(Math.max(((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy), 0), 1);
        return Math.hypot(x - x1 - along * dx, y - y1 - along * dy) - width / 2;
    };

/** Everything below a curve. */
export const below =
    (height: (x: number) => number): Shape =>
    (x, y) =>
        height(x) - y;

const channels = (color: string): number[] => [0, 2, 4].map(i => Number.parseInt(color.slice(i, i + 2), 16));

/** Lays the shapes over one another, with smooth edges. */
export function paint(width: number, height: number, layers: readonly Layer[]): Uint8Array {
    const pixels = new Uint8Array(width * height * 3);
    for (const {color, to = color, shape, opacity = 1} of layers) {
        const last = channels(to);
        for (let y = 0; y < height; y++) {
            const mix = y / height;
            const paints = channels(color).map((value, i) => value * (1 - mix) + (last[i] ?? 0) * mix);
            for (let x = 0; x < width; ) {
                const distance = shape(x, y);
                /* An edge that far away cannot come sooner, so the next pixels are like this one. */
                const end = Math.min(x + Math.max(Math.floor(Math.abs(distance) - 0.5), 1), width);
                const cover = Math.min(Math.max(0.5 - distance, 0), 1) * opacity;
                for (let at = (y * width + x) * 3; cover > 0 && at < (y * width + end) * 3; at++) {
                    pixels[at] = (pixels[at] ?? 0) * (1 - cover) + (paints[at % 3] ?? 0) * cover;
                }
                x = end;
            }
        }
    }
    return encodePng(width, height, pixels);
}
