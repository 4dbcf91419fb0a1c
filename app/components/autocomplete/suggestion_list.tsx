import {isComposing, isOnScreenKey} from '@platform/keyboard';
import {
    memo,
    type Ref,
    type RefObject,
    type UIEvent,
    useEffect,
    useEffectEvent,
    useId,
    useLayoutEffect,
    useMemo,
    useState,
} from 'react';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import styles from './autocomplete.module.css';
import type {Section} from './source';
import type {TextField} from './use_text_at_cursor';

/** A suggestion or a section header. */
interface Line {
    section: Section;
    item?: unknown;
}

const toLines = (section: Section): Line[] => {
    const hasHeader = section.title && (section.items.length > 0 || section.isLoading);
    const suggestions = section.items.map(item => ({section, item}));
    return hasHeader ? [{section}, ...suggestions] : suggestions;
};

const isTyped = ({section, item}: Line) => item !== undefined && item === section.typed;

interface HeaderProps {
    id?: MessageId;
    /** Whether more suggestions may arrive from the server. */
    loading?: boolean;
}

/** The title of a section of suggestions. */
function AutocompleteSectionHeader({id, loading}: HeaderProps) {
    const text = useText();
    return (
        <div aria-hidden>
            <SectionHeader>
                {id && text(id)}
                {loading && <LoadingSpinner size="small" />}
            </SectionHeader>
        </div>
    );
}

interface SuggestionProps extends Required<Line> {
    id: string;
    /** The title of the section for its first suggestion. A list of options can't have headers for screen readers. */
    title?: MessageId;
    isHighlighted: boolean;
    onChoose: (section: Section, item: unknown) => void;
}

/** Each typed letter creates new section objects, so the comparison checks only the parts that are rendered. */
const Suggestion = memo(
    function Suggestion({id, title, section, item, isHighlighted, onChoose}: SuggestionProps) {
        const text = useText();
        return (
            <Row
                {...section.row(item)}
                id={id}
                role="option"
                aria-description={title && text(title)}
                aria-selected={isHighlighted}
                className={isHighlighted ? styles.highlighted : undefined}
                onPress={() => onChoose(section, item)}
            />
        );
    },
    (a, b) =>
        a.item === b.item &&
        a.section.row === b.section.row &&
        a.id === b.id &&
        a.title === b.title &&
        a.isHighlighted === b.isHighlighted &&
        a.onChoose === b.onChoose,
);

/** Handles the keys that are pressed in a text field, before the field's own handlers. */
function useFieldKeys(field: RefObject<TextField | null>, onKey: (event: KeyboardEvent) => void): void {
    const handleKey = useEffectEvent(onKey);
    useLayoutEffect(() => {
        const target = field.current;
        const listener = (event: Event) => handleKey(event as KeyboardEvent);
        target?.addEventListener('keydown', listener, true);
        return () => target?.removeEventListener('keydown', listener, true);
    }, [field]);
}

/** Tells screen readers which suggestion is highlighted while the text field has the focus, and scrolls to it. */
function useActiveDescendant(field: RefObject<TextField | null>, id: string): void {
    useEffect(() => {
        const target = field.current;
        target?.setAttribute('aria-activedescendant', id);
        document.getElementById(id)?.scrollIntoView({block: 'nearest'});
        return () => target?.removeAttribute('aria-activedescendant');
    }, [field, id]);
}

/** There may be thousands of suggestions. More are rendered when the user scrolls near the end. */
const BATCH_SIZE = 10;

/** The list can close and open again while the user is typing. */
const ANNOUNCE_DELAY_MS = 500;

interface Props {
    /** The text field. It keeps the focus, and its key events control the list. */
    field: RefObject<TextField | null>;
    sections: Section[];
    /** Whether the arrow keys, Enter and Tab act on the list. Otherwise, the text field handles them. */
    takesKeys: boolean;
    /** Highlights the first suggestion, so that Enter chooses it. */
    highlightsFirst?: boolean;
    onChoose: (section: Section, item: unknown) => void;
    onClose: () => void;
    testID?: string;
    /** The element that scrolls. */
    ref?: Ref<HTMLDivElement>;
}

/**
 * The list of suggestions, which the keys of the text field control: the arrow keys highlight one, Enter chooses it,
 * Tab chooses it or else the one that is typed in full or the first one, and Escape calls `onClose`.
 */
export const SuggestionList = memo(function SuggestionList(props: Props) {
    const {field, sections, takesKeys, highlightsFirst, onChoose, onClose, testID, ref} = props;
    const text = useText();
    const id = useId();
    const [count, setCount] = useState(BATCH_SIZE);
    const lines = useMemo(() => {
        const all = sections.flatMap(toLines);
        return all.slice(0, Math.max(count, all.findIndex(isTyped) + 1));
    }, [sections, count]);
    const [highlighted, highlight] = useState<unknown>();
    const suggestions = lines.filter(({item}) => item !== undefined);
    const found = suggestions.findIndex(({item}) => item === highlighted);
    const current = takesKeys ? Math.max(found, highlightsFirst ? 0 : -1) : -1;

    const move = (to: number) => highlight(suggestions[Math.min(Math.max(to, 0), suggestions.length - 1)]?.item);
    const choose = (line = suggestions[0]) => line && onChoose(line.section, line.item);
    useFieldKeys(field, event => {
        const keys: Partial<Record<string, () => void>> = {
            Escape: onClose,
            ...(takesKeys && {
                ArrowDown: () => move(current + 1),
                ArrowUp: () => move(current - 1),
                Tab: () => choose(suggestions[current] ?? suggestions.find(isTyped)),
            }),
            // Without a highlighted suggestion, Enter sends the message, or starts a new line on an on-screen keyboard.
            ...(current >= 0 && !isOnScreenKey(event) && {Enter: () => choose(suggestions[current])}),
        };
        const run = keys[event.key];
        if (run && !isComposing(event) && !(event.shiftKey || event.altKey || event.ctrlKey || event.metaKey)) {
            event.preventDefault();
            run();
        }
    });
    // Without a highlighted suggestion, screen readers don't mention the list, although Tab already chooses from it.
    useEffect(() => {
        const timer = setTimeout(() => announce(text('mobile.suggestions')), ANNOUNCE_DELAY_MS);
        return () => clearTimeout(timer);
    }, [text]);
    useActiveDescendant(field, current < 0 ? '' : `${id}-${current}`);

    const onScroll = ({currentTarget: {scrollTop, scrollHeight, clientHeight}}: UIEvent) => {
        if (scrollTop + 3 * clientHeight > scrollHeight) {
            setCount(lines.length + BATCH_SIZE);
        }
    };
    return (
        <div
            ref={ref}
            role="listbox"
            tabIndex={-1}
            aria-label={text('mobile.suggestions')}
            className={`${styles.list} on-raised`}
            onScroll={onScroll}
            data-testid={testID}
        >
            {lines.map(line => {
                const {section, item} = line;
                if (item === undefined) {
                    return (
                        <AutocompleteSectionHeader key={section.title} id={section.title} loading={section.isLoading} />
                    );
                }
                const optionId = `${id}-${suggestions.indexOf(line)}`;
                return (
                    <Suggestion
                        key={optionId}
                        id={optionId}
                        title={item === section.items[0] ? section.title : undefined}
                        section={section}
                        item={item}
                        isHighlighted={item === suggestions[current]?.item}
                        onChoose={onChoose}
                    />
                );
            })}
        </div>
    );
});
