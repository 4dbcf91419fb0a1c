import {type RefObject, useLayoutEffect, useRef} from 'react';

/** How long before a tap the user can't change its aim any more. */
const AIM_MS = 500;

/**
 * Ignores a tap on a row that has just taken the place of another one, for example because a message has arrived. The
 * tap was aimed at that one. `ids` includes those of section headers.
 */
export function useAimedTaps(ids: string[], list: RefObject<HTMLElement | null>) {
    const current = useRef(ids);
    const moves = useRef<{before: string[]; time: number}[]>([]);
    useLayoutEffect(() => {
        const element = list.current;
        const now = performance.now();
        moves.current = moves.current.filter(({time}) => now - time < AIM_MS);
        // The rows of a scrolled list stay in place, see `keepRowsInView`. A drawer is inert before it opens, and nobody
        // has aimed at what was there.
        if (element?.scrollTop === 0 && !element.closest('[inert]')) {
            moves.current.push({before: current.current, time: now});
        }
        current.current = ids;

        const onClick = (event: MouseEvent) => {
            const {pointerType, isTrusted, target, timeStamp} = event as PointerEvent;
            const row = Number((target as Element).closest<HTMLElement>('[data-index]')?.dataset.index);
            // In a list that has just loaded, there was no other row to aim at.
            const hasMoved = moves.current.some(
                ({before, time}) => timeStamp - time < AIM_MS && row < before.length && before[row] !== ids[row],
            );
            // `correctTapTargets` sends clicks of its own to the row that was touched.
            if (hasMoved && isTrusted && pointerType === 'touch') {
                event.stopPropagation();
            }
        };
        element?.addEventListener('click', onClick, true);
        return () => element?.removeEventListener('click', onClick, true);
    }, [ids, list]);
}
