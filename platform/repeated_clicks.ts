/** Longer than a double click takes. */
export const DOUBLE_CLICK_MS = 1000;

/** The longest pause between the touches of a double tap, as on Android. */
const DOUBLE_TAP_PAUSE_MS = 300;

/** A finger's width. */
const MAX_DISTANCE_PX = 48;

const CONTROLS = 'a, button, input, select, label, .touchable';

/** Text fields, where a double click selects a word, and buttons that turn pages. */
const REPEATABLE = 'textarea, input:not([type=checkbox], [type=radio]), [data-repeatable]';

/** Returns what a click presses, unless it is repeatable. A switch and its label are one control. */
function getControl({target}: MouseEvent): Element | null {
    const element = target as Element;
    const control = element.closest(REPEATABLE) ? null : element.closest(CONTROLS);
    return control?.matches('input') ? (control.closest('label') ?? control) : control;
}

/**
 * Lets a double or triple click press only once, as not every hand is steady. The later clicks would undo what the first
 * one has done, or hit what has appeared under the finger since.
 */
export function ignoreRepeatedClicks(): void {
    /** The control that the first click of a series has pressed, and the position of that click. */
    let pressed: {control: Element; x: number; y: number} | undefined;
    let last: MouseEvent | undefined;
    /** The latest touch or press, which the next click ends. */
    let start: PointerEvent | undefined;

    /** Whether the event belongs to a later click of a series. */
    const isLater = ({detail, timeStamp}: MouseEvent): boolean => {
        // The keyboard and scripts press with a `detail` of 0.
        if (!last || detail === 0) {
            return false;
        }
        if (detail > 1) {
            // The browser also counts a tap that only stops a moving list, and has no click.
            return timeStamp - last.timeStamp < DOUBLE_CLICK_MS;
        }
        // After three taps, Chromium begins to count again.
        const isTouch = (event?: MouseEvent) => (event as PointerEvent | undefined)?.pointerType === 'touch';
        if (!start || !isTouch(start) || !isTouch(last)) {
            return false;
        }
        const pause = start.timeStamp - last.timeStamp;
        const distance = Math.hypot(start.clientX - last.clientX, start.clientY - last.clientY);
        return pause > 0 && pause < DOUBLE_TAP_PAUSE_MS && distance < MAX_DISTANCE_PX;
    };

    /** Whether the event hits something else because the pressed control has gone or is covered. */
    const hitsOther = (event: MouseEvent): boolean =>
        pressed !== undefined &&
        isLater(event) &&
        getControl(event) !== pressed.control &&
        // To the browser, quick clicks on two neighbouring buttons are a double click, too.
        !pressed.control.contains(document.elementFromPoint(pressed.x, pressed.y));

    const hitsSame = (event: MouseEvent): boolean => isLater(event) && getControl(event) === pressed?.control;

    const onPointerDown = (event: PointerEvent) => {
        start = event;
    };
    const onMouseDown = (event: MouseEvent) => {
        // Otherwise, a text field that has appeared would get the focus and open the keyboard.
        if (hitsOther(event)) {
            event.preventDefault();
        }
    };
    const onClick = (event: MouseEvent) => {
        // A label passes its click on to its switch.
        const labelled = (last?.target as Element | undefined)?.closest('label')?.control;
        if (event.timeStamp === last?.timeStamp && event.target === labelled && event.target !== last.target) {
            return;
        }
        if (hitsOther(event) || hitsSame(event)) {
            event.preventDefault();
            event.stopPropagation();
        } else {
            const control = getControl(event);
            pressed = control ? {control, x: event.clientX, y: event.clientY} : undefined;
        }
        last = event;
    };
    /** Typing between two clicks ends the series: the user sends one message, and then another. */
    const onInput = () => {
        last = undefined;
    };
    window.addEventListener('beforeinput', onInput, true);
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('mousedown', onMouseDown, true);
    window.addEventListener('click', onClick, true);
}
