import {useEffect, useEffectEvent} from 'react';

const STEPS: Record<string, number | undefined> = {ArrowLeft: -1, ArrowRight: 1};

/** Turns the pages with the arrow keys, except while a video's slider has the focus. */
export function usePageKeys(page: number, pageCount: number, turnToPage: (page: number) => void): void {
    const turn = useEffectEvent(({key, target}: KeyboardEvent) => {
        const step = STEPS[key];
        if (step && page + step >= 0 && page + step < pageCount && !(target instanceof HTMLInputElement)) {
            turnToPage(page + step);
        }
    });
    useEffect(() => {
        const onKeyDown = (event: KeyboardEvent) => turn(event);
        document.addEventListener('keydown', onKeyDown);
        return () => document.removeEventListener('keydown', onKeyDown);
    }, []);
}
