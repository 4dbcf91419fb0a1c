const DOUBLE_CLICK_MS = 300;

/** Less than the height of a row. */
const MAX_DISTANCE_PX = 24;

/** Text fields, where a double click selects a word, and buttons that turn pages. */
const REPEATABLE = 'textarea, input:not([type=checkbox], [type=radio]), [data-repeatable]';

const CONTROL = `:is(a, button, input, select, .touchable):not(${REPEATABLE})`;

function ignore(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
}

/**
 * Lets a double click or a held key press only once. The second press would undo what the first one has done, or hit what
 * has appeared in its place.
 */
export function ignoreRepeatedClicks(): void {
    /** The last click that was not ignored. */
    let last: MouseEvent | undefined;
    const onClick = (event: MouseEvent) => {
        const target = event.target as Element;
        const lastTarget = last?.target as Element | undefined;
        // A label passes its click on to its switch, in Firefox some milliseconds later.
        const isPassedOn = target !== lastTarget && target === lastTarget?.closest('label')?.control;
        // Keys, scripts and screen readers click with a `detail` of 0.
        if (event.detail === 0 || isPassedOn || target.closest(REPEATABLE)) {
            return;
        }
        const isRepeated =
            last &&
            event.timeStamp - last.timeStamp < DOUBLE_CLICK_MS &&
            Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY) < MAX_DISTANCE_PX;
        if (isRepeated) {
            ignore(event);
        } else {
            last = event;
        }
    };
    /** Where the latest key was pressed. A held Enter that closes an alert would otherwise send a half-written message. */
    let keyTarget: EventTarget | null = null;
    const onKeyDown = (event: KeyboardEvent) => {
        const {key, repeat, target} = event;
        if (!repeat) {
            keyTarget = target;
        } else if ((key === 'Enter' || key === ' ') && (target !== keyTarget || (target as Element).matches(CONTROL))) {
            ignore(event);
        }
    };
    window.addEventListener('click', onClick, true);
    window.addEventListener('keydown', onKeyDown, true);
}
