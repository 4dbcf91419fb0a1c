import {useEffect, useState} from 'react';

/** The current time, updated at the given interval. Without an interval, it is the time of the first render. */
export function useNow(intervalInSeconds?: number): number {
    const [now, setNow] = useState(Date.now);
    useEffect(() => {
        if (!intervalInSeconds) {
            return undefined;
        }
        const timer = setInterval(() => setNow(Date.now()), intervalInSeconds * 1000);
        return () => clearInterval(timer);
    }, [intervalInSeconds]);
    return now;
}
