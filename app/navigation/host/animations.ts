import {type RefObject, useCallback, useEffect, useEffectEvent, useState} from 'react';

/** Resolves when the animations and transitions of an element have ended. */
export const animationsEnded = (element: Element) =>
    Promise.allSettled(element.getAnimations().map(({finished}) => finished));

/** Moves a dragged element by a number of pixels. Without a distance, it goes back to its place in the style sheet. */
export function setDragOffset(element: Element | null | undefined, distance?: number, axis: 'x' | 'y' = 'x'): void {
    if (element instanceof HTMLElement) {
        element.toggleAttribute('data-dragged', distance !== undefined);
        const pixels = distance === undefined ? '' : `${distance}px`;
        element.style.translate = pixels && (axis === 'x' ? pixels : `0 ${pixels}`);
    }
}

interface Present<T> {
    item: T;
    /** Whether the item was removed and is only rendered for its exit animation. */
    isLeaving: boolean;
}

/**
 * Keeps removed items for their exit animation, until `remove` is called. `selectAnimated` selects the ones that need
 * an animation. The items are sorted by key, as later ones are above earlier ones.
 */
export function usePresence<T extends {key: number}>(items: readonly T[], selectAnimated = (removed: T[]) => removed) {
    const [last, setLast] = useState(items);
    const [leavingItems, setLeavingItems] = useState<readonly T[]>([]);
    if (last !== items) {
        const removed = last.filter(old => !items.some(({key}) => key === old.key));
        setLast(items);
        if (removed.length) {
            setLeavingItems([...leavingItems, ...selectAnimated(removed)]);
        }
    }
    const remove = useCallback((key: number) => setLeavingItems(all => all.filter(item => item.key !== key)), []);
    const present: Present<T>[] = [
        ...items.map(item => ({item, isLeaving: false})),
        ...leavingItems.map(item => ({item, isLeaving: true})),
    ];
    return {present: present.sort((a, b) => a.item.key - b.item.key), remove};
}

/** Calls `onEnd` after the exit animation of an element. */
export function useExitAnimation(element: RefObject<HTMLElement | null>, isLeaving: boolean, onEnd: () => void): void {
    const end = useEffectEvent(onEnd);
    useEffect(() => {
        if (isLeaving && element.current) {
            animationsEnded(element.current).then(() => end());
        }
    }, [isLeaving, element]);
}
