/** Buttons that only screen readers and the keyboard use. */
const HIDDEN_BUTTONS = '.visually-hidden, .visible-on-focus';

/** Rows that are inserted move the others further than this. */
const MIN_SHIFT_PX = 8;

/**
 * Sends the click of a tap to the element that was under the finger when it touched the screen. Otherwise, it reaches
 * - another row if the list has moved meanwhile, for example because a message has arrived
 * - a hidden button, because Chromium gives a tap to the nearest one.
 */
export function correctTapTargets(): void {
    let touched: Element | null = null;
    let top = 0;
    const onPointerDown = ({target, clientX, clientY, isPrimary}: PointerEvent) => {
        if (isPrimary) {
            const element = target as Element;
            touched = element.closest(HIDDEN_BUTTONS) ? document.elementFromPoint(clientX, clientY) : element;
            top = touched?.getBoundingClientRect().top ?? 0;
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
        const hiddenButton = (event.target as Element).closest(HIDDEN_BUTTONS);
        const hasMoved = Math.abs(element.getBoundingClientRect().top - top) > MIN_SHIFT_PX;
        if (hasMoved || (hiddenButton && !hiddenButton.contains(element))) {
            event.preventDefault();
            event.stopImmediatePropagation();
            element.dispatchEvent(new PointerEvent('click', event));
        }
    };
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('click', onClick, true);
}
