/** Longer than a double click takes. */
export const DOUBLE_CLICK_MS = 1000;

let isSecond = false;

/**
 * Whether the click that is being handled is the second one of a double click on buttons. The event's `detail` doesn't
 * tell: it also counts a tap that only stops a scrolling list, or that meets its rows before they react again.
 */
export const isSecondClick = (): boolean => isSecond;

export function watchDoubleClicks(): void {
    let lastPressAt = Number.NEGATIVE_INFINITY;
    const onClick = ({detail, timeStamp, target}: MouseEvent) => {
        isSecond = detail > 1 && timeStamp - lastPressAt < DOUBLE_CLICK_MS;
        lastPressAt = (target as Element).closest('button') ? timeStamp : Number.NEGATIVE_INFINITY;
    };
    window.addEventListener('click', onClick, true);
}
