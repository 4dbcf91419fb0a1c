import {type Placement, REST} from './gesture_rules';
import {GLIDE, glide, take} from './placement';

/* How the gallery comes and goes: a picture out of the post and back into it, anything else from below. */

/** The picture in the post, placed as the gallery's own would be there. None when it isn't in sight. */
function findInPost(fileId: string, picture: HTMLElement, room: DOMRect): Placement | undefined {
    const images = document.querySelectorAll(`[id="image-${CSS.escape(fileId)}"]`);
    const image = [...images].find(element => element.checkVisibility({visibilityProperty: true}));
    const {left, top, width, height} = image?.getBoundingClientRect() ?? new DOMRect();
    if (!width || top > room.height || top + height < 0) {
        return undefined;
    }
    return {
        x: left - room.left + (width - room.width) / 2,
        y: top + (height - room.height) / 2,
        scale: Math.max(width / picture.offsetWidth, height / picture.offsetHeight),
    };
}

interface Scene {
    /** The part of the window that the gallery fills. */
    room: DOMRect;
    row: HTMLElement | null;
    picture: HTMLElement | null;
    fileId?: string;
}

/*
 * It is the page that comes in: the row of pages and the picture belong to the fingers, which may take hold of them on
 * the way. A row that they find far from its place is one that they have pulled there to close the gallery.
 */

export function comeIn({room, row, picture, fileId = ''}: Scene): void {
    const page = row?.querySelector<HTMLElement>(':scope > :not([inert])');
    const inPost = picture && findInPost(fileId, picture, room);
    if (inPost) {
        glide(page, inPost, REST, GLIDE, {opacity: [0, 1, 1]});
    } else {
        glide(page, {...REST, y: room.height}, REST);
    }
}

export function goOut({room, row, picture, fileId = ''}: Scene): void {
    const place = take(row);
    const inPost = picture && findInPost(fileId, picture, room);
    if (inPost) {
        const timing: KeyframeAnimationOptions = {...GLIDE, fill: 'forwards'};
        glide(row, place, REST);
        glide(picture, take(picture), REST);
        glide(picture.parentElement, take(picture.parentElement), inPost, timing, {opacity: [1, 1, 0]});
    } else {
        // It leaves on the side to which it was pulled.
        glide(row, place, {...place, y: (place.y < 0 ? -1 : 1) * room.height});
    }
}
