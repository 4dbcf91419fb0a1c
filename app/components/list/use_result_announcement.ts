import {useEffect} from 'react';
import {announce} from '@/navigation/announcer';

/** Waits for results of the server, and for the user to stop typing. */
const ANNOUNCE_DELAY_MS = 1000;

/** Lets screen readers read out what a search has found. */
export function useResultAnnouncement(text: string, term?: string): void {
    // biome-ignore lint/correctness/useExhaustiveDependencies: another term may have as many results.
    useEffect(() => {
        const timer = text ? setTimeout(() => announce(text), ANNOUNCE_DELAY_MS) : undefined;
        return () => clearTimeout(timer);
    }, [text, term]);
}
