import type {WebSocketClient} from '@/actions/live/websocket_client';
import type {CredentialsStore} from '@/actions/session/credentials_store';
import type {Client} from '@/client/client';
import type {Emitter} from '@/model/events';
import type {Question} from '@/navigation/alert';

/**
 * What domain actions work with beside the store. They reach it as a thunk's third argument and never by import, so
 * that several signed-in users can live in one program, each with a store and services of their own.
 */
export interface Services {
    client: Client;
    events: Emitter;
    webSocket: WebSocketClient;
    credentials: CredentialsStore;
    /** Lets the user decide whether an action goes on. */
    confirm: (question: Question) => Promise<boolean>;
}

/** Keeps for each app in the program what it has of its own beside the store, such as a timer. */
export function perServices<T>(create: () => T): (services: Services) => T {
    const kept = new WeakMap<Services, T>();
    return services => {
        const own = kept.get(services) ?? create();
        kept.set(services, own);
        return own;
    };
}
