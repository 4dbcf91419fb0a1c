import {replaceText} from '@platform/text_area';
import {type Ref, useCallback, useEffect, useRef, useState} from 'react';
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
import type {FieldText} from './use_text_at_cursor';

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

const NO_TEXT: FieldText = {before: '', after: '', isTyped: false};

interface Props extends AutocompleteProps {
    /** Undefined while neither the field nor the suggestions have the focus. */
    textAtCursor?: FieldText;
    ref: Ref<HTMLDivElement>;
}

/**
 * Shows the suggestions for the word before the cursor, or a calendar for a date in a search, and inserts the choice
 * into the field.
 */
export function Suggestions({field, textAtCursor, onChangeText, isSearch = false, ref, ...place}: Props) {
    const dispatch = useDispatch();
    const [closedAt, closeAt] = useState<string>();
    const [day, setDay] = useState<Date>();
    const isOpen = textAtCursor !== undefined && textAtCursor.before + textAtCursor.after !== closedAt;
    const {before, after, isTyped} = isOpen ? textAtCursor : NO_TEXT;
    const sources = isSearch ? SEARCH_SOURCES : MESSAGE_SOURCES;
    const {testID, sections, completesOnEnter} = useSuggestions(sources, {before, after}, place);

    // After another text, the closed one has suggestions again.
    useEffect(() => {
        const onInput = ({target, inputType}: InputEvent) => {
            const {current} = field;
            if (current && target === current) {
                closeAt(text => (text === current.value ? text : undefined));
                if (inputType === 'historyUndo') {
                    // The browser selects what a choice has replaced: a word, or a whole Japanese text, as that has no
                    // spaces. The next letter would delete it.
                    const {selectionEnd} = current;
                    current.setSelectionRange(selectionEnd, selectionEnd);
                }
            }
        };
        document.addEventListener('input', onInput);
        return () => document.removeEventListener('input', onInput);
    }, [field]);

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
            // A press of a screen reader takes the focus to the suggestion.
            input.focus();
            replaceText(input, text);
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
                ref={ref}
                className={concatStyles(styles.anchor, isSearch && styles.below)}
                onMouseDown={event => event.preventDefault()}
            >
                {isSearch && getMatchTermForDateMention(before) !== null && (
                    <Calendar
                        pickedDay={day}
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
                        takesKeys={isTyped}
                        highlightsFirst={completesOnEnter && !sections.some(({typed}) => typed)}
                        onChoose={choose}
                        onClose={close}
                        testID={testID}
                    />
                )}
            </div>
        )
    );
}
