import type {ById} from '@/utils/records';
import {drop, put} from '@/utils/records';
import {slice} from '../slice';

export interface TypingData {
    /** The channel id, directly followed by the thread's root id. */
    id: string;
    userId: string;
    now: number;
}

/** The names are those of the server's events. */
export interface TypingActions {
    typing: {data: TypingData};
    stop_typing: {data: TypingData};
}

/** The users who are typing in each channel and thread, with the time of their last event. */
export const typing = slice<ById<ById<number>>>(
    {},
    {
        typing: (places, {data: {id, userId, now}}) =>
            id && userId ? put(places, id, put(places[id] ?? {}, userId, now)) : places,
        // Ignores the timeout of an earlier event if the user has typed again since.
        stop_typing: (places, {data: {id, userId, now}}) => {
            const since = places[id]?.[userId];
            if (since === undefined || since > now) {
                return places;
            }
            const others = drop(places[id] ?? {}, userId);
            return Object.keys(others).length ? put(places, id, others) : drop(places, id);
        },
    },
);
