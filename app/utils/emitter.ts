import {perKey} from './per_key';

/** Something that others can listen to. */
export function signal<T = void>() {
    const listeners = new Set<(event: T) => void>();
    return {
        /** Returns the way to stop listening. */
        listen(listener: (event: T) => void): () => void {
            listeners.add(listener);
            return () => {
                listeners.delete(listener);
            };
        },
        tell(event: T) {
            for (const listener of [...listeners]) {
                listener(event);
            }
        },
    };
}

type Payload<T> = undefined extends T ? [T?] : [T];

/** Signals by name. `Events` says what comes with each. */
export class Emitter<Events> {
    private readonly signals = perKey((_event: keyof Events) => signal<never>());

    /** Returns the way to stop listening. */
    on<E extends keyof Events>(event: E, listener: (payload: Events[E]) => void): () => void {
        return this.signals(event).listen(listener);
    }

    emit<E extends keyof Events>(event: E, ...[payload]: Payload<Events[E]>): void {
        this.signals(event).tell(payload as never);
    }
}
