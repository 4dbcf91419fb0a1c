import {type RefObject, useRef} from 'react';
import {
    type Axis,
    addInertia,
    type CombinedTouch,
    followTouch,
    getDragAxis,
    getTargetPage,
    IDENTITY,
    isLongEnoughToClose,
    limitTransform,
    type PagePosition,
    type Point,
    slowDownAtEdge,
    type Transform,
    toggleZoom,
} from './gesture_rules';
import {animateTransform, INERTIA_TIMING, SNAP_TIMING, setTransform, stopAnimation} from './transform';
import {useTouchGestures} from './use_touch_gestures';

interface Options extends Omit<PagePosition, 'width'> {
    /** The element that handles the gestures. */
    surface: RefObject<HTMLElement | null>;
    /** The part of the window that the gallery covers. */
    getBounds: () => DOMRect;
    row: RefObject<HTMLElement | null>;
    /** Returns the picture of the current page, if there is one. */
    getPicture: () => HTMLElement | null;
    /** Whether a double tap zooms. If not, single taps are handled without a delay. */
    canZoom: boolean;
    onPageChange: (page: number) => void;
    /** Called when the row of pages moves, with its vertical distance from its place. */
    onVerticalDrag: (distance: number) => void;
    onTap: () => void;
    onClose: () => void;
}

/** The positions at the start of the gesture. */
interface Start {
    touch: CombinedTouch;
    row: Transform;
    picture: Transform;
    axis?: Axis;
}

/**
 * Returns event handlers that turn the pages of the gallery, move and zoom the current picture, and close the gallery
 * after a drag up or down. `turnToPage` turns to another page with an animation.
 */
export function useGalleryGestures(options: Options) {
    const {surface, getBounds, row, getPicture, canZoom, onPageChange, onVerticalDrag, onTap, onClose, ...position} =
        options;
    const start = useRef<Start>(null);
    const getPosition = () => ({...position, width: getBounds().width});
    const getSizes = () => {
        const {offsetWidth: width = 0, offsetHeight: height = 0} = getPicture() ?? {};
        return {picture: {width, height}, gallery: getBounds()};
    };

    /** Starts at the current position of the row, which may be between two pages. */
    const turnToPage = (page: number) => {
        const {x, y} = stopAnimation(row.current);
        row.current?.style.setProperty('translate', `${-100 * page}%`);
        animateTransform(row.current, {x: x + (page - position.page) * getBounds().width, y, scale: 1}, IDENTITY);
        onVerticalDrag(0);
        if (page !== position.page) {
            setTransform(getPicture(), IDENTITY);
            onPageChange(page);
        }
    };

    const gestureHandlers = useTouchGestures({
        surface,
        onFingersChange(touch) {
            start.current = {touch, row: stopAnimation(row.current), picture: stopAnimation(getPicture())};
        },
        onMove(touch) {
            if (!start.current) {
                return;
            }
            const {touch: from, picture, row: offset, axis} = start.current;
            if (getPicture() && (touch.spread > 0 || picture.scale > 1)) {
                setTransform(getPicture(), followTouch(picture, from, touch));
                return;
            }
            const distance = {x: touch.x - from.x, y: touch.y - from.y};
            start.current.axis = getDragAxis(distance, axis);
            const isHorizontal = start.current.axis === 'x';
            const y = offset.y + (isHorizontal ? 0 : distance.y);
            setTransform(row.current, {
                x: slowDownAtEdge(offset.x + (isHorizontal ? distance.x : 0), getPosition()),
                y,
                scale: 1,
            });
            onVerticalDrag(y);
        },
        onRelease(speed) {
            const offset = stopAnimation(row.current);
            if (isLongEnoughToClose(offset.y)) {
                onClose();
                return;
            }
            const picture = stopAnimation(getPicture());
            const rest = limitTransform(addInertia(picture, speed), getSizes(), start.current?.touch);
            animateTransform(getPicture(), picture, rest, picture.scale === rest.scale ? INERTIA_TIMING : SNAP_TIMING);
            turnToPage(
                picture.scale > 1 ? position.page : getTargetPage(getPosition(), offset.x, offset.x ? speed.x : 0),
            );
        },
        onTap,
        onDoubleTap: canZoom
            ? (at: Point) => {
                  const picture = stopAnimation(getPicture());
                  animateTransform(getPicture(), picture, toggleZoom(picture, getSizes(), at));
              }
            : undefined,
    });
    /** Closes gaps at the edges of a zoomed picture. Call it when the gallery has changed its size. */
    const fitPicture = () => setTransform(getPicture(), limitTransform(stopAnimation(getPicture()), getSizes()));
    return {gestureHandlers, turnToPage, fitPicture};
}
