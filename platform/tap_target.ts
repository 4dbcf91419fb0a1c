import {isTextField} from './keyboard';

/** Selects the elements that handle taps. */
export const CONTROLS = 'a, button, input, textarea, select, label, .touchable';

/** Buttons that only screen readers and the keyboard use. */
const HIDDEN_BUTTONS = '.visually-hidden, .visible-on-focus';

/** Rows that are inserted move the others further than this. */
const MIN_SHIFT_PX = 8;

/**
 * Sends the click of a tap to the element that was under the finger when it touched the screen. Otherwise, it reaches
 * - another row if the list has moved meanwhile, for example because a message has arrived
 * - a hidden button or one beside the finger, because Chromium gives a tap to small controls nearby. Its choice is kept if
 *   the small control is inside the one under the finger, such as a name in a message.
 */
export function correctTapTargets(): void {
    let touched: Element | null = null;
    let isCorrected = false;
    let top = 0;
    const onPointerDown = (event: PointerEvent) => {
        if (event.isPrimary) {
            const chosen = event.target as Element;
            const pressed = document.elementFromPoint(event.clientX, event.clientY);
            const isBeside = pressed?.closest(CONTROLS)?.contains(chosen) === false;
            touched = isBeside || chosen.closest(HIDDEN_BUTTONS) ? pressed : chosen;
            top = touched?.getBoundingClientRect().top ?? 0;
            isCorrected = touched !== chosen;
            if (isCorrected) {
                // Otherwise, Chromium's choice would get the focus, which can open or close the keyboard.
                event.preventDefault();
            }
        }
    };
    const onClick = (event: MouseEvent) => {
        const element = touched;
        // The click of a screen reader can follow without a touch.
        touched = null;
        const isTap = event instanceof PointerEvent && event.pointerType === 'touch';
        if (!isTap || !element?.isConnected || element === event.target) {
            return;
        }
        const hasMoved = Math.abs(element.getBoundingClientRect().top - top) > MIN_SHIFT_PX;
        if (isCorrected || hasMoved) {
            event.preventDefault();
            event.stopImmediatePropagation();
            element.dispatchEvent(new PointerEvent('click', event));
            if (isTextField(element)) {
                (element as HTMLElement).focus();
            }
        }
    };
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('click', onClick, true);
}
