import type {RowText} from '@/components/kit/rows/row';
import type {MessageId} from '@/i18n/messages';
import type {Completion, TextAtCursor} from '@/model/completion';
import type {Thunk} from '@/store/store';

/** The channel and thread that a text is written for. Only composers name them. */
export interface ComposerPlace {
    channelId?: string;
    rootId?: string;
}

/** Suggestions of one kind. As these are methods, sections of all kinds fit into one list. */
export interface Section<T = unknown> {
    title?: MessageId;
    /** The server may know of more. */
    isLoading?: boolean;
    items: readonly T[];
    row(item: T): RowText & {testID?: string};
    complete(written: TextAtCursor, item: T): Thunk<Completion>;
}

export interface Source {
    testID: string;
    /** While it has something to suggest, the others keep silent. */
    isExclusive?: boolean;
    /** Enter takes the first suggestion as soon as a letter is typed. Elsewhere it sends the message. */
    completesOnEnter?: boolean;
    /** What suggestions are wanted for; null where somebody writes something else. */
    match: (written: TextAtCursor, place: ComposerPlace) => string | null;
    /**
     * Gives what the device knows, then what the server knows. The second is asked for after a pause, if nothing else was
     * written meanwhile.
     */
    suggest: (term: string, place: ComposerPlace) => Thunk<AsyncIterable<Section[]>>;
}
