import type {WebSocketClient} from '@/actions/live/websocket_client';
import type {CredentialsStore} from '@/actions/session/credentials_store';
import type {Client} from '@/client/client';
import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';

import type {AppEvents} from '@/model/events';
import type {ScreenId, ScreenProps} from '@/navigation/screens';
import type {ScreenOptions} from '@/navigation/types';
import type {Emitter} from '@/utils/emitter';

/** A text for the user by its id, with what it is filled with. */
export type Message =
    | MessageId
    | {
          title?: MessageId;
          text: MessageId;
          values?: TextValues;
          /** Speaks for itself where it can, in the place of the text. */
          error?: unknown;
      };

/** A question with two answers. The values fill all of its texts. */
export interface Question {
    title: MessageId;
    text: MessageId;
    accept: MessageId;
    decline: MessageId;
    values?: TextValues;
    /** What is accepted can't be undone. */
    isDestructive?: boolean;
}

export interface OpenOptions extends ScreenOptions {
    /** Stands in the top bar. */
    title?: string;
    /** A sheet leaves the screen below in sight. */
    kind?: 'modal' | 'sheet';
}

/**
 * What domain actions work with beside the store. They reach it as a thunk's third argument and never by import, so
 * that several signed-in users can live in one program, each with a store and services of their own, and without screens.
 */
export interface Services {
    client: Client;
    events: Emitter<AppEvents>;
    webSocket: WebSocketClient;
    credentials: CredentialsStore;
    /** Opens a screen above what is there. One that is open already gets the new properties. */
    openScreen: <N extends ScreenId>(name: N, passProps: ScreenProps[N], options?: OpenOptions) => void;
    /** Lets the user decide whether an action goes on. Turning away from the question means no. */
    ask: (question: Question) => Promise<boolean>;
    tell: (message: Message) => void;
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
