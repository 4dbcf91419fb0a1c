import {afterFrame} from '@platform/frames';
import {canFocusQuietly} from '@platform/keyboard';
import {returnFocus} from '@platform/text_boxes';
import {endTypingAhead, isTypingAhead} from '@platform/typed_ahead';
import {type RefObject, useEffect, useLayoutEffect, useRef, useState} from 'react';
import {animationsEnded} from './animations';

const FOCUSABLE = 'a[href], button:enabled, [tabindex="0"]';

/** The rows of a list, without those of lists inside them. */
const ROW = '[data-index], li:not(li li, [data-index] li)';

const getRows = (list?: Element): Element[] => [...(list?.querySelectorAll(ROW) ?? [])];

const findAround = (element?: Element | null) =>
    element?.parentElement?.closest<HTMLElement>('[tabindex]') ?? undefined;

/**
 * Returns a function that finds the element again. If the element was removed or disabled, the function returns the next
 * best place for the focus: the rest of its row, the row that has replaced it, a neighbouring row, or the element around
 * the list.
 */
export function rememberPlace(element: HTMLElement): () => HTMLElement | undefined {
    const row = element.closest(ROW);
    const inRow = findAround(element);
    const around = findAround(row ?? element);
    const rows = row ? getRows(around) : [];
    const rowsBefore = rows.slice(0, rows.indexOf(row as Element));
    return () => {
        if (element.isConnected && !element.matches(':disabled')) {
            return element;
        }
        if (inRow !== around && inRow?.isConnected) {
            return inRow;
        }
        const isKept = (each: Element) => each !== row && each.isConnected;
        const rowsNow = rows.some(isKept) ? getRows(around) : [];
        const next = rowsNow.indexOf(rowsBefore.findLast(isKept) as Element) + 1;
        const nearest = [...rowsNow.slice(next), ...rowsNow.slice(0, next).reverse()];
        return nearest.flatMap(each => each.querySelector<HTMLElement>(FOCUSABLE) ?? [])[0] ?? around;
    };
}

/**
 * Moves the focus into an element that becomes active, to where it was the last time unless that opens the keyboard. A
 * focus in the docked menu beside the element stays there. This waits for a frame, as focusing makes the browser
 * compute the layout, which would delay the start of an animation.
 */
export function useActiveFocus(element: RefObject<HTMLElement | null>, isActive: boolean): void {
    const findLastFocused = useRef<() => HTMLElement | undefined>(undefined);
    const lastFocusedElement = useRef<HTMLElement>(undefined);
    const hadFocusRing = useRef(false);
    // A layout effect, so that a second tap on a closing screen doesn't change the remembered element.
    useLayoutEffect(() => {
        const frame = element.current;
        if (!isActive || !frame) {
            return undefined;
        }
        const isReachable = (focused: Element | null) =>
            frame.contains(focused) ||
            focused?.closest('.nav-menu[data-docked]')?.parentElement === frame.parentElement;
        const moveFocus = () => {
            const focused = document.activeElement;
            if (isTypingAhead()) {
                endTypingAhead();
            } else if (!isReachable(focused)) {
                // Returning to a screen must not open the keyboard.
                const lastFocused = findLastFocused.current?.();
                const target = lastFocused && canFocusQuietly(lastFocused) ? lastFocused : frame;
                const options = {preventScroll: true, focusVisible: hadFocusRing.current};
                returnFocus(target, options, lastFocusedElement.current);
                if (!isReachable(document.activeElement)) {
                    // It is hidden by now.
                    frame.focus({preventScroll: true});
                }
            }
        };
        const waiting = new AbortController();
        const stop = afterFrame(() => {
            // A menu or sheet may open a question when it closes. Nothing behind that can have the focus.
            const question = document.querySelector('dialog[open]');
            if (question) {
                question.addEventListener('close', moveFocus, {once: true, signal: waiting.signal});
            } else {
                moveFocus();
            }
        });
        const remember = ({target}: FocusEvent) => {
            const focused = target as HTMLElement;
            // After a question, the browser returns the focus to the menu that has asked it and is closing.
            if (isReachable(focused)) {
                findLastFocused.current = rememberPlace(focused);
                lastFocusedElement.current = focused;
                hadFocusRing.current = focused.matches(':focus-visible');
            }
        };
        frame.parentElement?.addEventListener('focusin', remember);
        return () => {
            stop();
            waiting.abort();
            frame.parentElement?.removeEventListener('focusin', remember);
        };
    }, [isActive, element]);
}

/**
 * Moves the focus from an element that is removed, such as a pressed button, to its neighbour in a list or else to the
 * element around it. Returns a function that stops this.
 */
export function handleRemovedFocus(): () => void {
    const onFocusOut = ({target, relatedTarget}: FocusEvent) => {
        const element = target as HTMLElement;
        const findPlace = rememberPlace(element);
        if (!relatedTarget) {
            afterFrame(() => {
                const place = findPlace();
                if (place && place !== element && document.activeElement === document.body) {
                    returnFocus(place, {preventScroll: true}, element);
                }
            });
        }
    };
    document.addEventListener('focusout', onFocusOut);
    return () => document.removeEventListener('focusout', onFocusOut);
}

/** Moves the focus to an element that has appeared, if nothing else has it, because what had it was removed. */
export function takeLostFocus(element: HTMLElement | null): void {
    if (document.activeElement === document.body) {
        element?.focus({preventScroll: true});
    }
}

/**
 * Returns a value for `inert` of the element that changes late: after the next frame, and to true only when the element
 * has stopped moving. The change makes the browser visit all child elements, except for those that are hidden by then.
 */
export function useInert(element: RefObject<HTMLElement | null>, isInert: boolean): boolean {
    const [inert, setInert] = useState(isInert);
    useEffect(() => {
        if (inert === isInert) {
            return;
        }
        let isLatest = true;
        const stop = afterFrame(async () => {
            if (isInert && element.current) {
                await animationsEnded(element.current);
            }
            if (isLatest) {
                setInert(isInert);
            }
        });
        return () => {
            isLatest = false;
            stop();
        };
    }, [element, inert, isInert]);
    return inert;
}
