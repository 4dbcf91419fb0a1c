import {useEffect, useEffectEvent} from 'react';

const STEPS: Record<string, number | undefined> = {ArrowLeft: -1, ArrowRight: 1};

/** The arrow keys turn the pages, except where they move something else. */
export function usePageKeys(page: number, pages: number, turnTo: (page: number) => void): void {
    const turn = useEffectEvent(({key, target}: KeyboardEvent) => {
        const step = STEPS[key];
        if (step && page + step >= 0 && page + step < pages && !(target instanceof HTMLInputElement)) {
            turnTo(page + step);
        }
    });
    useEffect(() => {
        const onKeyDown = (event: KeyboardEvent) => turn(event);
        document.addEventListener('keydown', onKeyDown);
        return () => document.removeEventListener('keydown', onKeyDown);
    }, []);
}
