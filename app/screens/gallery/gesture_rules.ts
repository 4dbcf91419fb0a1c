import type {Size} from '@/model/files/images';

/* How touch gestures move the pages and zoom the pictures. Points are relative to the centre of the gallery. */

export interface Point {
    x: number;
    y: number;
}

/** The offset of an element from its normal position, and its zoom. */
export interface Transform extends Point {
    scale: number;
}

export const IDENTITY: Transform = {x: 0, y: 0, scale: 1};

const MAX_SCALE = 3;
/** A touch that moves less than this is a tap. */
export const TAP_SLOP_PX = 10;
const CLOSE_DISTANCE_PX = 50;
/** For how long a released picture or page continues at its last speed. */
const PICTURE_INERTIA_MS = 142;
const PAGE_INERTIA_MS = 300;

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value));

/** The centre of all touches, and their average distance from it. The distance of a single finger is 0. */
export interface CombinedTouch extends Point {
    spread: number;
}

export function combineFingers(fingers: readonly Point[]): CombinedTouch {
    const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
    const x = mean(fingers.map(finger => finger.x));
    const y = mean(fingers.map(finger => finger.y));
    return {x, y, spread: mean(fingers.map(finger => Math.hypot(finger.x - x, finger.y - y)))};
}

/** Moves and zooms an element with the fingers, so that the point between them stays there. */
export function followTouch(transform: Transform, from: CombinedTouch, to: CombinedTouch): Transform {
    const factor = from.spread && to.spread ? to.spread / from.spread : 1;
    return {
        x: to.x - (from.x - transform.x) * factor,
        y: to.y - (from.y - transform.y) * factor,
        scale: transform.scale * factor,
    };
}

/** Changes the zoom around a point, which stays in place. */
function zoomAround(transform: Transform, scale: number, {x, y}: Point): Transform {
    const factor = scale / transform.scale;
    return {x: x - (x - transform.x) * factor, y: y - (y - transform.y) * factor, scale};
}

/** The sizes of the picture without zoom, and of the gallery. */
export interface Sizes {
    picture: Size;
    gallery: Size;
}

/**
 * Returns the nearest valid transform. The zoom is limited, a picture that is larger than the gallery has no gap at its
 * edges, and a smaller one is centred. If the zoom changes, `focus` stays in its place.
 */
export function limitTransform(transform: Transform, {picture, gallery}: Sizes, focus: Point = IDENTITY): Transform {
    const {x, y, scale} = zoomAround(transform, clamp(transform.scale, 1, MAX_SCALE), focus);
    const aside = Math.max(0, (picture.width * scale - gallery.width) / 2);
    const down = Math.max(0, (picture.height * scale - gallery.height) / 2);
    return {x: clamp(x, -aside, aside), y: clamp(y, -down, down), scale};
}

/** Adds the distance that a released picture continues by itself. */
export const addInertia = (transform: Transform, speed: Point): Transform => ({
    ...transform,
    x: transform.x + speed.x * PICTURE_INERTIA_MS,
    y: transform.y + speed.y * PICTURE_INERTIA_MS,
});

/** Zooms in on a point, or resets the zoom. */
export const toggleZoom = (transform: Transform, sizes: Sizes, at: Point): Transform =>
    transform.scale > 1 ? IDENTITY : limitTransform(zoomAround(transform, MAX_SCALE, at), sizes);

export type Axis = 'x' | 'y';

/** Returns the axis of a drag. `axis`, the last result, is kept once the drag has left the area where it began. */
export const getDragAxis = ({x, y}: Point, axis?: Axis): Axis =>
    axis && Math.hypot(x, y) > TAP_SLOP_PX ? axis : Math.abs(x) > Math.abs(y) ? 'x' : 'y';

export interface PagePosition {
    page: number;
    pageCount: number;
    /** The width of one page. */
    width: number;
}

/** Slows down a drag beyond the first or last page. */
export const slowDownAtEdge = (x: number, {page, pageCount}: PagePosition): number =>
    (x > 0 && page === 0) || (x < 0 && page === pageCount - 1) ? x / 3 : x;

/** Returns the page where a released drag ends: the nearest one, but at most one page away. */
export function getTargetPage({page, pageCount, width}: PagePosition, x: number, speed: number): number {
    const nearest = page - Math.round((x + speed * PAGE_INERTIA_MS) / width);
    return clamp(nearest, Math.max(0, page - 1), Math.min(pageCount - 1, page + 1));
}

/** Whether a vertical drag of this length, up or down, closes the gallery. */
export const isLongEnoughToClose = (y: number): boolean => Math.abs(y) >= CLOSE_DISTANCE_PX;
