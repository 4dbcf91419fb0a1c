import {onAppStateChange} from '@platform/app_state';
import {useEffect, useState} from 'react';
import {Client4} from '@/client/client4';

/** The time of the server's clock, which dates posts and calls. That of the device can be wrong by minutes or hours. */
const getNow = () => Date.now() - Client4.clockOffsetMs;

/**
 * The current time, updated when each interval of the clock begins: with 60 seconds at full minutes, so that a new day is
 * noticed at midnight. Timers stand still while a phone sleeps, so it is also updated when the user returns to the app.
 * Without an interval, it is the time of the first render.
 */
export function useNow(intervalInSeconds?: number): number {
    const [now, setNow] = useState(getNow);
    useEffect(() => {
        if (!intervalInSeconds) {
            return undefined;
        }
        const interval = intervalInSeconds * 1000;
        let timer: ReturnType<typeof setTimeout>;
        const wait = () => {
            timer = setTimeout(update, interval - (getNow() % interval));
        };
        const update = () => {
            clearTimeout(timer);
            setNow(getNow());
            wait();
        };
        wait();
        const stopListening = onAppStateChange(update);
        return () => {
            stopListening();
            clearTimeout(timer);
        };
    }, [intervalInSeconds]);
    return now;
}
