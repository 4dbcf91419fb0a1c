import {useRef, useState} from 'react';
import {latestOnly} from '@/utils/latest_only';

type Save<T> = (value: T) => Promise<{error?: unknown}>;

/**
 * Returns a setting and a function that changes and saves it. The new value is shown while it is saved, and the stored
 * value again once the request has ended. `onError` is not called if the user has changed the setting again in the
 * meantime.
 */
export function useOptimisticValue<T>(
    stored: T,
    save: Save<T>,
    onError: (error: unknown) => void,
): [T, (value: T) => void] {
    const [chosen, setChosen] = useState<{value: T}>();
    const startSave = useRef(latestOnly());
    const choose = async (value: T) => {
        const isLatest = startSave.current();
        setChosen({value});
        const {error} = await save(value);
        if (isLatest()) {
            setChosen(undefined);
            if (error) {
                onError(error);
            }
        }
    };
    return [chosen ? chosen.value : stored, choose];
}
