/**
 * Chromium gives a tap to the nearest button under the finger, even to one that only screen readers use. This sends the
 * clicks on such buttons to the element at the centre of the touch instead.
 */
export function ignoreHiddenButtonsNearTaps(): void {
    let touch = {x: 0, y: 0};
    const onPointerDown = ({clientX, clientY}: PointerEvent) => {
        touch = {x: clientX, y: clientY};
    };
    const onClick = (event: MouseEvent) => {
        const button = (event.target as Element).closest('.visually-hidden, .visible-on-focus');
        if (!button || !(event instanceof PointerEvent) || event.pointerType !== 'touch') {
            return;
        }
        const touched = document.elementFromPoint(touch.x, touch.y);
        if (touched && !button.contains(touched)) {
            event.preventDefault();
            event.stopImmediatePropagation();
            touched.dispatchEvent(new MouseEvent('click', {bubbles: true, cancelable: true, detail: event.detail}));
        }
    };
    window.addEventListener('pointerdown', onPointerDown, true);
    window.addEventListener('click', onClick, true);
}
