import {CONTROLS} from '@platform/tap_target';
import {type MouseEvent, type PointerEvent, useEffect, useRef} from 'react';

export interface PressOptions {
    onPress?: () => void;
    onLongPress?: () => void;
    delayLongPress?: number;
}

const MAX_MOVEMENT_PX = 10;

const LONG_PRESS_MS = 500;

/** Whether text is selected on the element's screen, but not in a text field, for which `type` would be "Range", too. */
function hasSelection({currentTarget}: MouseEvent): boolean {
    const selection = getSelection();
    const screen = currentTarget.closest('[data-screen]');
    return selection?.isCollapsed === false && Boolean(screen?.contains(selection.anchorNode));
}

/** Whether a part of the element's text is selected. */
const isSelected = ({target}: MouseEvent) => {
    const selection = getSelection();
    return selection?.type === 'Range' && selection.containsNode(target as Element, true);
};

/**
 * A click on these is not meant to end a selection. `data-link` marks a part of a row that reads like a link, such as
 * "2 replies" below a message.
 */
const COMMANDS = 'a, button, [data-link]';

/**
 * Whether the current element is the innermost one that matches the selector: only that one handles a press. The path of
 * the event also has elements that have left the page because of the press.
 */
const isInnermost = ({nativeEvent, currentTarget}: MouseEvent, selector: string) => {
    const path = nativeEvent.composedPath();
    const inside = path.slice(0, path.indexOf(currentTarget));
    return !inside.some(element => (element as Element).matches(selector));
};

/**
 * Returns what has clicked or opened a menu: "mouse", "pen" or "touch". It is empty for clicks by key and, in Firefox, by a
 * screen reader. The menu key and screen readers open menus as a "mouse". With its protection against fingerprinting,
 * Firefox also has a "mouse" for clicks by key.
 */
const getPointerType = ({nativeEvent}: MouseEvent): string => (nativeEvent as globalThis.PointerEvent).pointerType;

/**
 * Ignores the click at the end of the current touch. After a long press, it would hit the element that is under the finger
 * by then, such as an option of a menu.
 */
export function ignoreNextClick(): void {
    const listening = new AbortController();
    const options = {capture: true, signal: listening.signal};
    const ignore = (event: Event) => {
        event.preventDefault();
        event.stopPropagation();
        listening.abort();
    };
    // Otherwise, the element gets the focus, and the next Space presses it.
    window.addEventListener('mousedown', event => event.preventDefault(), options);
    window.addEventListener('click', ignore, options);
    // No click follows a very long press, so stop waiting at the next touch.
    window.addEventListener('pointerdown', () => listening.abort(), options);
}

/**
 * Returns event handlers for a tap and a long press. The menu key and the right mouse button count as a long press, and
 * a touch that scrolls as neither. A nested control, such as a button, handles its own taps, and long presses if it has
 * a handler for them. A mouse or pen that moves while it is pressed only selects text. The next click or tap on a message
 * only ends the selection, or extends it with Shift.
 */
export function usePress({onPress, onLongPress, delayLongPress = LONG_PRESS_MS}: PressOptions) {
    const press = useRef({
        timer: 0,
        /** When the press becomes a long one. */
        endsAt: Number.POSITIVE_INFINITY,
        x: 0,
        y: 0,
        hadSelection: false,
        wasSelected: false,
        held: false,
    });
    useEffect(() => () => window.clearTimeout(press.current.timer), []);

    const hasMoved = ({clientX, clientY}: MouseEvent) =>
        Math.hypot(clientX - press.current.x, clientY - press.current.y) > MAX_MOVEMENT_PX;
    const onClick = (event: MouseEvent) => {
        // A click by key or screen reader has no position.
        const isKey = event.detail === 0 || getPointerType(event) === '';
        if ((!isKey && hasSelection(event) && hasMoved(event)) || !isInnermost(event, CONTROLS)) {
            return;
        }
        if (isKey || !press.current.hadSelection || (event.target as Element).closest(COMMANDS)) {
            onPress?.();
        } else if (!event.shiftKey) {
            // The browser ends it only where text can be selected.
            getSelection()?.removeAllRanges();
        }
    };
    const begin = (event: PointerEvent) => {
        const {clientX: x, clientY: y} = event;
        const selection = {hadSelection: hasSelection(event), wasSelected: isSelected(event)};
        press.current = {timer: 0, endsAt: Number.POSITIVE_INFINITY, x, y, ...selection, held: false};
    };
    if (!onLongPress) {
        return {onClick: onPress && onClick, onPointerDown: begin};
    }

    const cancel = () => {
        window.clearTimeout(press.current.timer);
        press.current.endsAt = Number.POSITIVE_INFINITY;
    };
    const hold = (element: HTMLElement) => {
        cancel();
        press.current.held = true;
        ignoreNextClick();
        // A touch doesn't do so before it ends. The focus returns to the element when the menu closes.
        element.focus({preventScroll: true, focusVisible: false});
        onLongPress();
    };
    return {
        'data-holds': '',
        onClick,
        onPointerDown: (event: PointerEvent<HTMLElement>) => {
            const {currentTarget} = event;
            // A second finger, on any element, begins to zoom.
            window.addEventListener('pointerdown', cancel, {capture: true, once: true});
            begin(event);
            if (event.isPrimary && event.button === 0 && isInnermost(event, '[data-holds]')) {
                const isTouch = event.pointerType === 'touch';
                // Many clicks, and taps on a button or link, take longer than the long press on a message.
                const isSlow = !isTouch || !isInnermost(event, `${CONTROLS}, [data-link]`);
                const delay = isSlow ? LONG_PRESS_MS : delayLongPress;
                press.current.endsAt = event.timeStamp + delay;
                // A mouse or pen may rest before it selects text, so its long press counts only when it ends.
                if (isTouch) {
                    press.current.timer = window.setTimeout(() => hold(currentTarget), delay);
                }
            }
        },
        onPointerMove: (event: PointerEvent) => {
            if (hasMoved(event)) {
                cancel();
            }
        },
        // A quick mouse leaves a low element with its first movement.
        onPointerLeave: cancel,
        onPointerUp: ({currentTarget, timeStamp}: PointerEvent<HTMLElement>) => {
            // Also for a finger: on a busy phone, it can lift before the timer runs.
            if (timeStamp >= press.current.endsAt) {
                hold(currentTarget);
            }
            cancel();
        },
        onPointerCancel: cancel,
        onContextMenu: (event: MouseEvent) => {
            // The browser's own menu can copy selected text. On a Mac, it also selects the word that is pressed.
            const canCopy = press.current.wasSelected && isSelected(event);
            if (isInnermost(event, '[data-holds]') && !canCopy) {
                event.preventDefault();
                cancel();
                // During a long touch, the browser asks for the menu that is already open.
                if (!press.current.held || getPointerType(event) === 'mouse') {
                    onLongPress();
                }
            }
        },
    };
}
