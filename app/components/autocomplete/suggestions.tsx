import {useCallback, useEffect, useRef, useState} from 'react';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {type Completion, completeDate, makeGetMatchTermForDateMention, type TextAtCursor} from '@/model/completion';
import {useDispatch} from '@/store/react';
import {concatStyles} from '@/styles/class_names';
import {atMentionSuggestions, authorSuggestions} from './at_mention_suggestions';
import type {AutocompleteProps} from './autocomplete';
import styles from './autocomplete.module.css';
import {Calendar} from './calendar';
import {channelMentionSuggestions, searchedChannelSuggestions} from './channel_mention_suggestions';
import {emojiSuggestions} from './emoji_suggestions';
import {appSlashSuggestions, slashSuggestions} from './slash_suggestions';
import type {Section} from './source';
import {SuggestionList} from './suggestion_list';
import {useSuggestions} from './use_suggestions';

/* In the order in which the suggestions are shown. */
const MESSAGE_SOURCES = [
    appSlashSuggestions,
    atMentionSuggestions,
    channelMentionSuggestions,
    emojiSuggestions,
    slashSuggestions,
];
const SEARCH_SOURCES = [authorSuggestions, searchedChannelSuggestions];

const getMatchTermForDateMention = makeGetMatchTermForDateMention();

const LIST_KEYS = ['ArrowDown', 'ArrowUp', 'Tab', 'Enter'];

/**
 * Returns the text that the field had when a key for the list was last pressed. The browser runs microtasks between the
 * listeners of an event, so the list shows the stored suggestions for this text before the key reaches the field.
 */
function useTextAtKey(field: AutocompleteProps['field']): string | undefined {
    const [text, setText] = useState<string>();
    useEffect(() => {
        const onKeyDown = ({key, target}: KeyboardEvent) => {
            if (target === field.current && LIST_KEYS.includes(key)) {
                setText(field.current?.value);
            }
        };
        document.addEventListener('keydown', onKeyDown, true);
        return () => document.removeEventListener('keydown', onKeyDown, true);
    }, [field]);
    return text;
}

interface Props extends AutocompleteProps {
    /** The position of the cursor, or null while the field doesn't have the focus. */
    cursor: number | null;
}

/**
 * Shows the suggestions for the word before the cursor, or a calendar for a date in a search, and inserts the choice
 * into the field.
 */
export function Suggestions({field, value, cursor, onChangeText, isSearch = false, ...place}: Props) {
    const dispatch = useDispatch();
    const [closedAt, closeAt] = useState<string>();
    const [day, setDay] = useState(() => new Date());
    const isOpen = cursor !== null && value !== closedAt;
    const typed = {before: isOpen ? value.slice(0, cursor) : '', after: isOpen ? value.slice(cursor) : ''};
    // The browser paints the typed letter before the suggestions are computed, unless a key needs them earlier.
    const painted = {before: useAfterFrame(typed.before), after: useAfterFrame(typed.after)};
    const {before, after} = useTextAtKey(field) === value ? typed : painted;
    const sources = isSearch ? SEARCH_SOURCES : MESSAGE_SOURCES;
    const {testID, sections, completesOnEnter} = useSuggestions(sources, {before, after}, place);

    const list = useRef<HTMLDivElement>(null);
    // biome-ignore lint/correctness/useExhaustiveDependencies: another word has new suggestions, so the list starts at the top.
    useEffect(() => {
        list.current?.scrollTo(0, 0);
    }, [before]);

    const complete = useCallback(
        (change: (textAtCursor: TextAtCursor) => Completion) => {
            const input = field.current;
            if (!input) {
                return;
            }
            const position = input.selectionEnd ?? 0;
            const textAtCursor = {before: input.value.slice(0, position), after: input.value.slice(position)};
            const {text, cursor: next, suggestsNext} = change(textAtCursor);
            input.value = text;
            input.setSelectionRange(next, next);
            closeAt(suggestsNext ? undefined : text);
            onChangeText(text);
        },
        [field, onChangeText],
    );
    const choose = useCallback(
        (section: Section, item: unknown) => complete(textAtCursor => dispatch(section.complete(textAtCursor, item))),
        [complete, dispatch],
    );
    const close = useCallback(() => closeAt(field.current?.value), [field]);

    return (
        isOpen && (
            // biome-ignore lint/a11y/noStaticElementInteractions: the field keeps the focus, and with it the keyboard.
            <div
                className={concatStyles(styles.anchor, isSearch && styles.below)}
                onMouseDown={event => event.preventDefault()}
            >
                {isSearch && getMatchTermForDateMention(before) !== null && (
                    <Calendar
                        day={day}
                        onPick={(picked, date) => {
                            setDay(picked);
                            complete(textAtCursor => completeDate(textAtCursor, date));
                        }}
                    />
                )}
                {sections.length > 0 && (
                    <SuggestionList
                        ref={list}
                        field={field}
                        sections={sections}
                        highlightsFirst={completesOnEnter}
                        onChoose={choose}
                        onClose={close}
                        testID={testID}
                    />
                )}
            </div>
        )
    );
}
