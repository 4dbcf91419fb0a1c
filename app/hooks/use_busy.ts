import {useState} from 'react';

/** Tracks whether an action started with `run` is still running. `run` rejects if the action does. */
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
