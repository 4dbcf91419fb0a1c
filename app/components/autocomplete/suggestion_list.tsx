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
import {useText} from '@/i18n/use_text';
import styles from './autocomplete.module.css';
import type {Section} from './source';
import type {TextField} from './use_cursor';

/** A suggestion, or the header of those that follow. */
interface Line {
    section: Section;
    item?: unknown;
}

const linesOf = (section: Section): Line[] => {
    const hasHeader = section.title && (section.items.length > 0 || section.isLoading);
    const suggestions = section.items.map(item => ({section, item}));
    return hasHeader ? [{section}, ...suggestions] : suggestions;
};

interface SuggestionProps extends Required<Line> {
    id: string;
    isMarked: boolean;
    onChoose: (section: Section, item: unknown) => void;
}

/** Sections are made anew with each letter. What they draw in the same way is the same. */
const Suggestion = memo(
    function Suggestion({id, section, item, isMarked, onChoose}: SuggestionProps) {
        return (
            <Row
                {...section.row(item)}
                id={id}
                role="option"
                aria-selected={isMarked}
                className={isMarked ? styles.marked : undefined}
                onPress={() => onChoose(section, item)}
            />
        );
    },
    (a, b) =>
        a.item === b.item &&
        a.section.row === b.section.row &&
        a.id === b.id &&
        a.isMarked === b.isMarked &&
        a.onChoose === b.onChoose,
);

/** There may be thousands. Few people look further than the first, so the others are drawn when somebody comes near. */
const BATCH = 10;

interface Props {
    /** Keeps the focus: its keys move through the list. */
    field: RefObject<TextField | null>;
    sections: Section[];
    /** Marks the first suggestion until the user moves on, so that Enter takes it. */
    marksFirst?: boolean;
    onChoose: (section: Section, item: unknown) => void;
    onClose: () => void;
    testID?: string;
    /** What scrolls. */
    ref?: Ref<HTMLDivElement>;
}

/** Writing on does not draw it anew, as long as it suggests the same. */
export const SuggestionList = memo(function SuggestionList(props: Props) {
    const {field, sections, marksFirst, onChoose, onClose, testID, ref} = props;
    const text = useText();
    const id = useId();
    const [count, setCount] = useState(BATCH);
    const lines = useMemo(() => sections.flatMap(linesOf).slice(0, count), [sections, count]);
    const [marked, mark] = useState<unknown>();
    const suggestions = lines.filter(({item}) => item !== undefined);
    const found = suggestions.findIndex(({item}) => item === marked);
    const place = found < 0 && marksFirst && suggestions.length ? 0 : found;

    const move = (to: number) => mark(suggestions[Math.min(Math.max(to, 0), suggestions.length - 1)]?.item);
    const choose = (line = suggestions[0]) => line && onChoose(line.section, line.item);
    const answer = useEffectEvent((event: KeyboardEvent) => {
        const keys: Partial<Record<string, () => void>> = {
            ArrowDown: () => move(place + 1),
            ArrowUp: () => move(place - 1),
            Tab: () => choose(suggestions[place]),
            Escape: onClose,
            // What is merely suggested does not keep a message from being sent.
            ...(place >= 0 && {Enter: () => choose(suggestions[place])}),
        };
        const run = keys[event.key];
        if (run && !event.isComposing && !(event.shiftKey || event.altKey || event.ctrlKey || event.metaKey)) {
            event.preventDefault();
            run();
        }
    });
    useLayoutEffect(() => {
        const target = field.current;
        const listener = (event: Event) => answer(event as KeyboardEvent);
        // Ahead of what the field itself does with its keys.
        target?.addEventListener('keydown', listener, true);
        return () => target?.removeEventListener('keydown', listener, true);
    }, [field]);

    const markedId = place < 0 ? '' : `${id}-${place}`;
    useEffect(() => {
        const target = field.current;
        target?.setAttribute('aria-activedescendant', markedId);
        document.getElementById(markedId)?.scrollIntoView({block: 'nearest'});
        return () => target?.removeAttribute('aria-activedescendant');
    }, [field, markedId]);

    const onScroll = ({currentTarget: {scrollTop, scrollHeight, clientHeight}}: UIEvent) => {
        if (scrollTop + 3 * clientHeight > scrollHeight) {
            setCount(lines.length + BATCH);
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
                        <SectionHeader key={section.title}>
                            {section.title && text(section.title)}
                            {section.isLoading && <LoadingSpinner size="small" />}
                        </SectionHeader>
                    );
                }
                const optionId = `${id}-${suggestions.indexOf(line)}`;
                return (
                    <Suggestion
                        key={optionId}
                        id={optionId}
                        section={section}
                        item={item}
                        isMarked={item === suggestions[place]?.item}
                        onChoose={onChoose}
                    />
                );
            })}
        </div>
    );
});
