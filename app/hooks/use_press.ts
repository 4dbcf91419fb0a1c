import {type MouseEvent, type PointerEvent, useEffect, useRef} from 'react';

export interface PressOptions {
    onPress?: () => void;
    onLongPress?: () => void;
    delayLongPress?: number;
}

const SLOP = 10;

const CONTROLS = 'a, button, input, textarea, select, label, .touchable';

/** Of elements that lie in one another, the innermost gets the press. */
const isInnermost = (event: MouseEvent, selector: string) => {
    const nearest = (event.target as Element).closest(selector);
    return !nearest || nearest === event.currentTarget || !event.currentTarget.contains(nearest);
};

/** The click that ends a held press lands on whatever is below the finger by then, such as the menu that has opened. */
function ignoreNextClick(): void {
    const listening = new AbortController();
    const options = {capture: true, signal: listening.signal};
    const ignore = (event: Event) => {
        event.preventDefault();
        event.stopPropagation();
        listening.abort();
    };
    window.addEventListener('click', ignore, options);
    // After a very long press there is none.
    window.addEventListener('pointerdown', () => listening.abort(), options);
}

/**
 * Event handlers that tell a tap from a press that is held. The keyboard's menu key and the right mouse button hold
 * at once. A touch that turns into a scroll is neither.
 */
export function usePress({onPress, onLongPress, delayLongPress = 500}: PressOptions) {
    const press = useRef({timer: 0, x: 0, y: 0, held: false});
    useEffect(() => () => window.clearTimeout(press.current.timer), []);

    const onClick = (event: MouseEvent) => {
        if (isInnermost(event, CONTROLS)) {
            onPress?.();
        }
    };
    if (!onLongPress) {
        return {onClick: onPress && onClick};
    }

    const cancel = () => window.clearTimeout(press.current.timer);
    const hold = () => {
        press.current.held = true;
        ignoreNextClick();
        onLongPress();
    };
    return {
        'data-holds': '',
        onClick,
        onPointerDown: (event: PointerEvent) => {
            cancel();
            press.current = {timer: 0, x: event.clientX, y: event.clientY, held: false};
            if (event.isPrimary && event.button === 0 && isInnermost(event, '[data-holds]')) {
                press.current.timer = window.setTimeout(hold, delayLongPress);
            }
        },
        onPointerMove: ({clientX, clientY}: PointerEvent) => {
            if (Math.hypot(clientX - press.current.x, clientY - press.current.y) > SLOP) {
                cancel();
            }
        },
        onPointerUp: cancel,
        onPointerCancel: cancel,
        onContextMenu: (event: MouseEvent) => {
            if (isInnermost(event, '[data-holds]')) {
                event.preventDefault();
                cancel();
                if (!press.current.held) {
                    onLongPress();
                }
            }
        },
    };
}
