import type {CredentialsStore} from '@/actions/session/credentials_store';
import type {Client} from '@/client/client';
import type {WebSocketClient} from '@/client/websocket_client';
import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import type {AppEvents} from '@/model/events';
import type {ScreenId, ScreenProps} from '@/navigation/screens';
import type {ScreenOptions} from '@/navigation/types';
import type {Emitter} from '@/utils/emitter';

/** A message for the user: the id of its text, or a record with further fields. */
export type Message =
    | MessageId
    | {
          title?: MessageId;
          text: MessageId;
          values?: TextValues;
          /** The error that caused the message. If it has a text for the user, that is shown in place of `text`. */
          error?: unknown;
      };

/** A question with two answers. The values are inserted into all of its texts. */
export interface Question {
    title: MessageId;
    text: MessageId;
    accept: MessageId;
    decline: MessageId;
    values?: TextValues;
    /** Whether accepting can't be undone. */
    isDestructive?: boolean;
}

export interface OpenOptions extends ScreenOptions {
    /** The title in the top bar. */
    title?: string;
    /** The screen below a sheet stays visible. */
    kind?: 'modal' | 'sheet';
    /** Opens the screen again if it is open already, because it ignores new properties. */
    opensAgain?: boolean;
}

/**
 * The services that actions use besides the store. Thunks get them as their third argument and don't import them, so
 * that actions run without screens, and tests can run several apps in one process.
 */
export interface Services {
    client: Client;
    events: Emitter<AppEvents>;
    webSocket: WebSocketClient;
    credentials: CredentialsStore;
    /** Opens a screen above the others. If it is open already, it gets the new properties. */
    openScreen: <N extends ScreenId>(name: N, passProps: ScreenProps[N], options?: OpenOptions) => void;
    /** Returns a function that closes all screens above the main one, unless the user has opened one since. */
    expectMainScreen: () => () => void;
    /** Returns to the main screen from the pages for users without a team. */
    leaveTeamsPage: () => void;
    /** Asks the user. Closing the question counts as a no. */
    ask: (question: Question) => Promise<boolean>;
    /** Shows a message to the user. */
    tell: (message: Message) => void;
}

const namedValues = new WeakMap<Services, Record<string, unknown>>();

/** Returns all that `perServices` keeps, by name. For debugging. */
export const listValues = (services: Services): Record<string, unknown> => namedValues.get(services) ?? {};

/**
 * Keeps data of actions outside the store, such as a timer. Returns a function that gets the value for the given
 * services, creating it on first use: tests run several apps in one process. `listValues` shows it under its name.
 */
export function perServices<T>(name: string, create: () => T): (services: Services) => T {
    const values = new WeakMap<Services, T>();
    return services => {
        const stored = values.get(services);
        if (stored !== undefined) {
            return stored;
        }
        const value = create();
        values.set(services, value);
        namedValues.set(services, {...listValues(services), [name]: value});
        return value;
    };
}
