import {type RefObject, useRef} from 'react';
import {
    type Axis,
    type Book,
    chooseAxis,
    choosePage,
    closesGallery,
    follow,
    type Grip,
    holdBack,
    type Placement,
    type Point,
    REST,
    runOn,
    settle,
    toggleZoom,
} from './gesture_rules';
import {GLIDE, glide, RUN, setPlacement, take} from './placement';
import {useFingers} from './use_fingers';

interface Pages extends Omit<Book, 'width'> {
    /** Everything that the fingers can touch. */
    surface: RefObject<HTMLElement | null>;
    /** The part of the window that the gallery fills. */
    getRoom: () => DOMRect;
    row: RefObject<HTMLElement | null>;
    /** The current page's picture, where it has one. */
    getPicture: () => HTMLElement | null;
    /** Pictures are zoomed by two taps; elsewhere there is no need to wait for the second. */
    canZoom: boolean;
    onPage: (page: number) => void;
    /** The row was moved up or down. */
    onDrop: (distance: number) => void;
    onTap: () => void;
    onClose: () => void;
}

/** Where things were when the fingers took hold of them. */
interface Start {
    grip: Grip;
    row: Placement;
    picture: Placement;
    axis?: Axis;
}

/** Moves the row of pages, and the picture on the current one, under the fingers. */
export function usePages(pages: Pages) {
    const {surface, getRoom, row, getPicture, canZoom, onPage, onDrop, onTap, onClose, ...book} = pages;
    const start = useRef<Start>(null);
    const getBook = () => ({...book, width: getRoom().width});
    const getScene = () => {
        const {offsetWidth: width = 0, offsetHeight: height = 0} = getPicture() ?? {};
        return {picture: {width, height}, window: getRoom()};
    };

    /** The row goes on from where it is, which may be between two pages. */
    const turnTo = (page: number) => {
        const {x, y} = take(row.current);
        row.current?.style.setProperty('translate', `${-100 * page}%`);
        glide(row.current, {x: x + (page - book.page) * getRoom().width, y, scale: 1}, REST);
        onDrop(0);
        if (page !== book.page) {
            setPlacement(getPicture(), REST);
            onPage(page);
        }
    };

    const fingers = useFingers({
        surface,
        onGrip(grip) {
            start.current = {grip, row: take(row.current), picture: take(getPicture())};
        },
        onMove(grip) {
            if (!start.current) {
                return;
            }
            const {grip: from, picture, row: place, axis} = start.current;
            if (getPicture() && (grip.spread > 0 || picture.scale > 1)) {
                setPlacement(getPicture(), follow(picture, from, grip));
                return;
            }
            const way = {x: grip.x - from.x, y: grip.y - from.y};
            start.current.axis = chooseAxis(way, axis);
            const isAside = start.current.axis === 'x';
            const y = place.y + (isAside ? 0 : way.y);
            setPlacement(row.current, {x: holdBack(place.x + (isAside ? way.x : 0), getBook()), y, scale: 1});
            onDrop(y);
        },
        onRelease(speed) {
            const place = take(row.current);
            if (closesGallery(place.y)) {
                onClose();
                return;
            }
            const picture = take(getPicture());
            const rest = settle(runOn(picture, speed), getScene(), start.current?.grip);
            glide(getPicture(), picture, rest, picture.scale === rest.scale ? RUN : GLIDE);
            turnTo(picture.scale > 1 ? book.page : choosePage(getBook(), place.x, place.x ? speed.x : 0));
        },
        onTap,
        onDoubleTap: canZoom
            ? (at: Point) => {
                  const picture = take(getPicture());
                  glide(getPicture(), picture, toggleZoom(picture, getScene(), at));
              }
            : undefined,
    });
    return {fingers, turnTo};
}
