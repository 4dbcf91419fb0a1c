/*
 * Shows the emoji in sections of rows, next to a bar that highlights the section in view. The
 * sections from the store are cut into rows for the current width, and the position of each header
 * is derived from them; jumps turn a section into a line, and scrolling turns a line back into a
 * section. `current` and `hasJumped` tie the two directions together, so that a jump's own
 * scrolling doesn't change the highlight. The list and the bar must keep the same section order,
 * since they share indexes.
 */
import {type CSSProperties, useMemo, useRef, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {CustomList, SECTIONLIST} from '@/components/list/custom_list';
import {useDidUpdate} from '@/hooks/use_did_update';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import {selectEmojisBySection} from '@/store/selectors/emojis/emoji_picker';
import {concatStyles} from '@/styles/class_names';
import styles from './emoji_picker.module.css';
import {EmojiPickerRow} from './emoji_picker_row';
import {countColumns, type EmojiRow, toRows} from './emoji_rows';
import {useCustomEmojiPages} from './use_custom_emoji_pages';

interface SectionBarProps {
    /** The index of the highlighted section. */
    current: number;
    /**
     * The index finds the header to scroll to; the key tells whether the section is that of the
     * custom emoji.
     */
    onPress: (index: number, key: string) => void;
}

function SectionBar({current, onPress}: SectionBarProps) {
    const text = useText();
    return (
        <nav className={concatStyles('column', styles.bar)}>
            {useSelector(selectEmojisBySection).map(({id, key, icon}, index) => (
                <IconButton
                    key={key}
                    icon={icon}
                    label={text(id)}
                    className={styles.section}
                    aria-current={index === current}
                    onPress={() => onPress(index, key)}
                />
            ))}
        </nav>
    );
}

/** All emoji by category, with a bar of buttons that scroll to a category. Custom emoji load while the user scrolls. */
export function EmojiSections({onEmojiPress}: {onEmojiPress: (emojiName: string) => void}) {
    const text = useText();
    const bySection = useSelector(selectEmojisBySection);
    // A width of 400 gives 7 columns, (400 - 30) / 51 rounded down. From 640 on the number stays
    // at 11.
    const columns = countColumns(useSelector(getDimensions).deviceWidth);
    const {missingPages, loadMore, loadFirstPage} = useCustomEmojiPages();
    const list = useRef<VirtualizerHandle>(null);
    const [current, setCurrent] = useState(0);
    /**
     * Whether a button or a new size scrolled the list. The section then stays highlighted until the user scrolls, because
     * a short one at the end can't reach the top.
     */
    const hasJumped = useRef(false);

    // Memoised because `headers` and the memoised rows depend on the identity of these arrays.
    const sections = useMemo(
        () => bySection.map(({id, key, data}) => ({id: text(id), data: toRows(key, data, columns)})),
        [bySection, columns, text],
    );
    /** The index of each section's header in the list. */
    const headers = useMemo(() => {
        // Counts lines as the list does, with one for each header and one for each row. Sections
        // of 3, 2 and 4 rows have their headers at 0, 4 and 7.
        let line = 0;
        return sections.map(({data}) => {
            const header = line;
            line += data.length + 1;
            return header;
        });
    }, [sections]);

    const scrollToSection = (index: number) => {
        // Set before the scrolling starts, so that `onScroll` already ignores the offsets it
        // causes.
        hasJumped.current = true;
        setCurrent(index);
        list.current?.scrollToIndex(headers[index] ?? 0);
    };
    // The section moves when the rows get longer or shorter.
    useDidUpdate(() => scrollToSection(current), [columns]);

    const jumpTo = (index: number, key: string) => {
        scrollToSection(index);
        // Loads the first custom emoji at once, without waiting for the list to ask for more.
        if (key === 'custom') {
            loadFirstPage();
        }
    };
    // Called in the capture phase of a pointer press or a wheel turn, so it runs before the
    // handlers of the rows and before the scrolling that follows.
    const resetJump = () => {
        hasJumped.current = false;
    };
    return (
        <>
            <div
                className={styles.list}
                style={{'--columns': columns} as CSSProperties}
                onPointerDownCapture={resetJump}
                onWheelCapture={resetJump}
            >
                <CustomList<EmojiRow>
                    listType={SECTIONLIST}
                    data={sections}
                    rowsRef={list}
                    renderItem={({item}) => <EmojiPickerRow items={item.items} onEmojiPress={onEmojiPress} />}
                    shouldRenderSeparator={false}
                    onLoadMore={loadMore}
                    loading={missingPages}
                    loadingComponent={<LoadingSpinner />}
                    onScroll={offset => {
                        if (!hasJumped.current) {
                            const line = list.current?.findItemIndex(offset) ?? 0;
                            setCurrent(headers.findLastIndex(header => header <= line));
                        }
                    }}
                    testID="emojiPicker"
                />
            </div>
            <SectionBar current={current} onPress={jumpTo} />
        </>
    );
}
