import {afterFrame} from '@platform/frames';
import {useState} from 'react';
import type {ShownError} from '@/components/kit/fields/error_text';

/**
 * Returns the error to show, and a function that sets it. A repeated error is removed and added again, because screen
 * readers only announce new elements.
 */
export function useShownError() {
    const [error, setError] = useState<ShownError>();
    const showError = (next?: ShownError) => {
        setError(undefined);
        if (next) {
            afterFrame(() => setError(next));
        }
    };
    return [error, showError] as const;
}
