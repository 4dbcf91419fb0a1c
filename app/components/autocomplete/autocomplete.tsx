import {type RefObject, useEffect, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';
import type {ComposerPlace} from './source';
import {type TextField, useCursor} from './use_cursor';

const {preload, subscribe, get} = lazyModule(() => import('./suggestions'));

export interface AutocompleteProps extends ComposerPlace {
    field: RefObject<TextField | null>;
    /** What the field holds. */
    value: string;
    /** Gets the completed text. The field has it already, and the cursor is in its place. */
    onChangeText: (text: string) => void;
    /** Completes what narrows a search, and lies below the field instead of above it. */
    isSearch?: boolean;
}

/**
 * Suggests how the word at the cursor may go on. It stands right above the field; for a search, right below. All that it
 * needs is fetched when somebody begins to write.
 */
export function Autocomplete(props: AutocompleteProps) {
    const cursor = useCursor(props.field);
    const isWriting = cursor !== null;
    useEffect(() => {
        if (isWriting) {
            // Without suggestions people can still write. The next time they begin, it is tried again.
            preload().catch(() => undefined);
        }
    }, [isWriting]);
    const Suggestions = useSyncExternalStore(subscribe, get)?.Suggestions;
    return Suggestions && <Suggestions {...props} cursor={cursor} />;
}
