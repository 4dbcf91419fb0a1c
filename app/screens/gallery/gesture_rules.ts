import type {Size} from '@/model/files/images';

/* What the fingers do to the gallery. Points are counted from the middle of the gallery. */

export interface Point {
    x: number;
    y: number;
}

/** How far something is from where it rests, and how large it is drawn. */
export interface Placement extends Point {
    scale: number;
}

export const REST: Placement = {x: 0, y: 0, scale: 1};

const MAX_SCALE = 3;
/** A finger that stays within so many pixels taps, and drags nothing. */
export const SLOP = 10;
/** Beyond that, a drag up or down closes the gallery. */
const FAR_ENOUGH = 50;
/** For how many milliseconds a picture and a row of pages go on at the speed at which they are let go. */
const PICTURE_RUN = 142;
const PAGE_RUN = 300;

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** Fingers together: their middle, and how far from it they are. */
export interface Grip extends Point {
    spread: number;
}

export function gripOf(fingers: readonly Point[]): Grip {
    const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
    const x = mean(fingers.map(finger => finger.x));
    const y = mean(fingers.map(finger => finger.y));
    return {x, y, spread: mean(fingers.map(finger => Math.hypot(finger.x - x, finger.y - y)))};
}

/** What lies between the fingers stays there; a single finger takes it along. */
export function follow(placement: Placement, from: Grip, to: Grip): Placement {
    const factor = from.spread && to.spread ? to.spread / from.spread : 1;
    return {
        x: to.x - (from.x - placement.x) * factor,
        y: to.y - (from.y - placement.y) * factor,
        scale: placement.scale * factor,
    };
}

/** Draws it in another size, while the given point stays where it is. */
function resize(placement: Placement, scale: number, {x, y}: Point): Placement {
    const factor = scale / placement.scale;
    return {x: x - (x - placement.x) * factor, y: y - (y - placement.y) * factor, scale};
}

/** A picture, as large as it is at rest, and the window that it is seen through. */
export interface Scene {
    picture: Size;
    window: Size;
}

/**
 * However it was left, a picture comes to rest between its own size and the largest. Where it is larger than the window
 * it fills it, and where it is smaller it stands in the middle.
 */
export function settle(placement: Placement, {picture, window}: Scene, focus: Point = REST): Placement {
    const {x, y, scale} = resize(placement, clamp(placement.scale, 1, MAX_SCALE), focus);
    const aside = Math.max(0, (picture.width * scale - window.width) / 2);
    const down = Math.max(0, (picture.height * scale - window.height) / 2);
    return {x: clamp(x, -aside, aside), y: clamp(y, -down, down), scale};
}

/** Where a picture is going when it is let go. */
export const runOn = (placement: Placement, speed: Point): Placement => ({
    ...placement,
    x: placement.x + speed.x * PICTURE_RUN,
    y: placement.y + speed.y * PICTURE_RUN,
});

/** Two taps bring the tapped place nearer, or the whole picture back. */
export const toggleZoom = (placement: Placement, scene: Scene, at: Point): Placement =>
    placement.scale > 1 ? REST : settle(resize(placement, MAX_SCALE, at), scene);

export type Axis = 'x' | 'y';

/** Which way a drag goes. It can think better of it close to where it began. */
export const chooseAxis = ({x, y}: Point, axis?: Axis): Axis =>
    axis && Math.hypot(x, y) > SLOP ? axis : Math.abs(x) > Math.abs(y) ? 'x' : 'y';

export interface Book {
    page: number;
    pages: number;
    /** Of one page. */
    width: number;
}

/** Beyond the first and the last page there is nothing, which the finger feels. */
export const holdBack = (x: number, {page, pages}: Book): number =>
    (x > 0 && page === 0) || (x < 0 && page === pages - 1) ? x / 3 : x;

/** The page at which the row comes to rest: the nearest to where it is going, and never further than the next one. */
export function choosePage({page, pages, width}: Book, x: number, speed: number): number {
    const nearest = page - Math.round((x + speed * PAGE_RUN) / width);
    return clamp(nearest, Math.max(0, page - 1), Math.min(pages - 1, page + 1));
}

export const closesGallery = (y: number): boolean => Math.abs(y) >= FAR_ENOUGH;
