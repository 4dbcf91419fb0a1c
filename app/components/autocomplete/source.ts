import type {RowText} from '@/components/kit/rows/row';
import type {MessageId} from '@/i18n/messages';
import type {Completion, TextAtCursor} from '@/model/completion';
import type {Thunk} from '@/store/store';

/** The place of a message in a text field. Other texts, such as a channel's header, have none. */
export interface MessagePlace {
    channelId?: string;
    /** The thread of a new message, or "" outside of threads. Undefined for an edited one, which can't be a command. */
    rootId?: string;
}

/**
 * Suggestions of one type. `row` and `complete` are methods, so that sections of different types fit into one array.
 */
export interface Section<T = unknown> {
    title?: MessageId;
    /** Whether more suggestions may arrive from the server. */
    isLoading?: boolean;
    items: readonly T[];
    /** The item whose name is typed in full, listed or not. Enter then sends the message or starts the search. */
    typed?: unknown;
    row(item: T): RowText & {testID?: string};
    /** Returns the text and the cursor of the field after an item was chosen. It may also dispatch actions. */
    complete(textAtCursor: TextAtCursor, item: T): Thunk<Completion>;
}

/** One kind of suggestion, such as users after an "@". */
export interface Source {
    testID: string;
    /** While this source has suggestions, the ones after it are left out, and send no requests. */
    isExclusive?: boolean;
    /** Enter chooses the first suggestion for texts that match this, unless a name is typed in full. */
    completesOnEnter?: RegExp;
    /**
     * Returns the text to suggest for, usually the word before the cursor, or null if this source has no suggestions
     * there.
     */
    match: (textAtCursor: TextAtCursor, place: MessagePlace) => string | null;
    /**
     * Yields the stored suggestions, and then those of the server. Await `typingEnd` before asking the server: it
     * resolves when the user has stopped typing, and never if another letter follows.
     */
    suggest: (term: string, place: MessagePlace, typingEnd: Promise<void>) => Thunk<AsyncIterable<Section[]>>;
}
