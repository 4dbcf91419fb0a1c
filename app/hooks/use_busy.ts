import {useState} from 'react';

/**
 * Tracks whether an action started with `run` is still running. Until it ends, `run` ignores other actions. `run`
 * rejects if the action does.
 */
export function useBusy() {
    const [isBusy, setBusy] = useState(false);
    const run = async (work: () => Promise<unknown>) => {
        if (isBusy) {
            return;
        }
        setBusy(true);
        try {
            await work();
        } finally {
            setBusy(false);
        }
    };
    return {isBusy, run};
}
