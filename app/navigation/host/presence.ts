import {type RefObject, useCallback, useEffect, useEffectEvent, useState} from 'react';
import {whenStill} from './motion';

interface Present<T> {
    item: T;
    /** It is gone already and only plays its way out. */
    leaving: boolean;
}

/**
 * Keeps what leaves a list on the screen until its way out has been played; `seenLeaving` picks it from all that leave at
 * once. Later openings have higher keys and lie above earlier ones, whether they come or go.
 */
export function usePresence<T extends {key: number}>(items: readonly T[], seenLeaving = (gone: T[]) => gone) {
    const [seen, setSeen] = useState(items);
    const [leaving, setLeaving] = useState<readonly T[]>([]);
    if (seen !== items) {
        const gone = seen.filter(old => !items.some(({key}) => key === old.key));
        setSeen(items);
        if (gone.length) {
            setLeaving([...leaving, ...seenLeaving(gone)]);
        }
    }
    const remove = useCallback((key: number) => setLeaving(all => all.filter(item => item.key !== key)), []);
    const present: Present<T>[] = [
        ...items.map(item => ({item, leaving: false})),
        ...leaving.map(item => ({item, leaving: true})),
    ];
    return {present: present.sort((a, b) => a.item.key - b.item.key), remove};
}

/** Tells when a leaving element has played its way out. */
export function useWayOut(element: RefObject<HTMLElement | null>, leaving: boolean, onGone: () => void): void {
    const gone = useEffectEvent(onGone);
    useEffect(() => {
        if (leaving && element.current) {
            whenStill(element.current).then(() => gone());
        }
    }, [leaving, element]);
}
