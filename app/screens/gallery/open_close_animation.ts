import {IDENTITY, type Transform} from './gesture_rules';
import {animateTransform, SNAP_TIMING, stopAnimation} from './transform';

/*
 * The opening and closing animations of the gallery. A picture moves out of its post and back, other files slide in
 * from below.
 */

/**
 * Returns the transform that places a picture exactly over its copy in the post, or undefined if that is not visible.
 */
function getTransformToPost(fileId: string, picture: HTMLElement, bounds: DOMRect): Transform | undefined {
    const images = document.querySelectorAll(`[id="image-${CSS.escape(fileId)}"]`);
    const image = [...images].find(element => element.checkVisibility({visibilityProperty: true}));
    const {left, top, width, height} = image?.getBoundingClientRect() ?? new DOMRect();
    if (!width || top > bounds.height || top + height < 0) {
        return undefined;
    }
    return {
        x: left - bounds.left + (width - bounds.width) / 2,
        y: top + (height - bounds.height) / 2,
        scale: Math.max(width / picture.offsetWidth, height / picture.offsetHeight),
    };
}

interface GalleryElements {
    /** The part of the window that the gallery covers. */
    bounds: DOMRect;
    row: HTMLElement | null;
    picture: HTMLElement | null;
    fileId?: string;
}

/** Moves a picture out of its post to its place in the gallery, or slides the file in from below. */
export function animateOpening({bounds, row, picture, fileId = ''}: GalleryElements): void {
    // Animates the page, as the gestures control the row of pages and the picture, and can start during the animation.
    const page = row?.querySelector<HTMLElement>(':scope > :not([inert])');
    const toPost = picture && getTransformToPost(fileId, picture, bounds);
    if (toPost) {
        animateTransform(page, toPost, IDENTITY, SNAP_TIMING, {opacity: [0, 1, 1]});
    } else {
        animateTransform(page, {...IDENTITY, y: bounds.height}, IDENTITY);
    }
}

/** Moves a picture back into its post, or slides the file out in the direction in which it was dragged. */
export function animateClosing({bounds, row, picture, fileId = ''}: GalleryElements): void {
    const offset = stopAnimation(row);
    const toPost = picture && getTransformToPost(fileId, picture, bounds);
    if (toPost) {
        const timing: KeyframeAnimationOptions = {...SNAP_TIMING, fill: 'forwards'};
        animateTransform(row, offset, IDENTITY);
        animateTransform(picture, stopAnimation(picture), IDENTITY);
        animateTransform(picture.parentElement, stopAnimation(picture.parentElement), toPost, timing, {
            opacity: [1, 1, 0],
        });
    } else {
        // Continues in the direction of the drag.
        animateTransform(row, offset, {...offset, y: (offset.y < 0 ? -1 : 1) * bounds.height});
    }
}
