import {useState} from 'react';

/** Tells whether something that was begun here still goes on. */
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
