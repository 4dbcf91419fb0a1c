import {type RefObject, useEffect, useRef, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';
import type {MessagePlace} from './source';
import {type TextField, useTextAtCursor} from './use_text_at_cursor';

const {preload, subscribe, get} = lazyModule(() => import('./suggestions'));

export interface AutocompleteProps extends MessagePlace {
    field: RefObject<TextField | null>;
    value: string;
    /** Called with the completed text, after the field's text and cursor were updated. */
    onChangeText: (text: string) => void;
    /** Suggests search filters such as "from:", below the field instead of above it. */
    isSearch?: boolean;
}

/**
 * Suggests completions for the word before the cursor, above the field or below that of a search. The code for this is
 * loaded when a field gets the focus. Start with `Suggestions`; `Source` in source.ts describes what each kind of
 * suggestion provides.
 */
export function Autocomplete(props: AutocompleteProps) {
    const suggestions = useRef<HTMLDivElement>(null);
    const textAtCursor = useTextAtCursor(props.field, props.value, suggestions);
    const isFocused = textAtCursor !== undefined;
    useEffect(() => {
        if (isFocused) {
            // The field works without suggestions, and the next focus retries.
            preload().catch(() => undefined);
        }
    }, [isFocused]);
    const Suggestions = useSyncExternalStore(subscribe, get)?.Suggestions;
    return Suggestions && <Suggestions {...props} ref={suggestions} textAtCursor={textAtCursor} />;
}
