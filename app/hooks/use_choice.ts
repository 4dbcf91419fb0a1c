import {useRef, useState} from 'react';
import {latestOnly} from '@/utils/latest_only';

type Save<T> = (value: T) => Promise<{error?: unknown}>;

/**
 * A setting that shows what was chosen while the server is asked, and what is stored again once it has answered. Whoever
 * refuses is told, unless something else was chosen meanwhile.
 */
export function useChoice<T>(stored: T, save: Save<T>, onRefusal: (error: unknown) => void): [T, (value: T) => void] {
    const [chosen, setChosen] = useState<{value: T}>();
    const begin = useRef(latestOnly());
    const choose = async (value: T) => {
        const isLatest = begin.current();
        setChosen({value});
        const {error} = await save(value);
        if (isLatest()) {
            setChosen(undefined);
            if (error) {
                onRefusal(error);
            }
        }
    };
    return [chosen ? chosen.value : stored, choose];
}
