import {afterFrame} from '@platform/frames';
import {useState} from 'react';
import type {ShownError} from '@/components/kit/fields/error_text';

/** What went wrong last. Said once more, it appears anew: screen readers read out only what appears. */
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
