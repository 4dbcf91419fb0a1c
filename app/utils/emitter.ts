import {memoize} from './memoize';

/** Creates an event with its listeners. `notify` calls all of them. */
export function signal<T = void>() {
    const listeners = new Set<(event: T) => void>();
    return {
        /** Adds a listener. Returns a function that removes it. */
        listen(listener: (event: T) => void): () => void {
            listeners.add(listener);
            return () => {
                listeners.delete(listener);
            };
        },
        notify(event: T) {
            for (const listener of [...listeners]) {
                listener(event);
            }
        },
    };
}

type Payload<T> = undefined extends T ? [T?] : [T];

/** Emits events by name. `Events` maps the names to the types of their payloads. */
export class Emitter<Events> {
    private readonly signals = memoize((_event: keyof Events) => signal<never>());

    /** Adds a listener. Returns a function that removes it. */
    on<E extends keyof Events>(event: E, listener: (payload: Events[E]) => void): () => void {
        return this.signals(event).listen(listener);
    }

    emit<E extends keyof Events>(event: E, ...[payload]: Payload<Events[E]>): void {
        this.signals(event).notify(payload as never);
    }
}
