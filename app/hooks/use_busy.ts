import {useState} from 'react';

/** Tracks whether an action started with `run` is still running. */
export function useBusy() {
    const [isBusy, setBusy] = useState(false);
    const run = async (work: () => Promise<unknown>) => {
        setBusy(true);
        try {
            await work();
        } finally {
            setBusy(false);
        }
    };
    return {isBusy, run};
}
