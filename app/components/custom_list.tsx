/*
 * Draws a long list of rows, flat or in sections, for pickers that supply their own row component.
 * Both kinds of data are first flattened into one array of lines, which the virtualizer turns into
 * headers and rows as they come into view. Each item is translated into the props of a row, with
 * an id that doubles as its React key. Scrolling compares the current offset with the previous one
 * to decide when to ask for more rows, and flat lists can also be pulled to refresh.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {type ReactElement, type ReactNode, useMemo, useRef} from 'react';
import {Virtualizer, type VirtualizerHandle} from 'virtua';
import {useTheme} from '@/hooks/use_theme';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {getKeyboardAppearanceFromTheme, separator} from '@/styles/theme_colors';
import {changeOpacity} from '@/utils/colors';
import {isNearEnd} from './custom_list_rules';
import {PullToRefresh} from './pull_to_refresh';

export const FLATLIST = 'flat';
export const SECTIONLIST = 'section';

/**
 * A string is its own id. An object needs at least one of `id`, `key` and `value`, different from
 * those of the other rows.
 */
export type ListItem =
    string | {id?: string; key?: string; value?: string; selected?: boolean; disableSelect?: boolean};

/**
 * The id is both the text of the header and part of its React key, so it must be unique within a
 * list.
 */
export interface ListSection<T> {
    /** Its header. */
    id: string;
    data: T[];
}

/** What a row is drawn from. */
export interface RowProps<T> {
    id: string;
    item: T;
    selected?: boolean;
    selectable?: boolean;
    enabled?: boolean;
    onPress?: (id: string, item: T) => void;
}

interface Props<T> {
    renderItem: (row: RowProps<T>) => ReactElement;
    onRowPress?: RowProps<T>['onPress'];
    selectable?: boolean;
    /** Asked for more rows, again and again, while the user scrolls near the end. */
    onLoadMore?: () => void;
    loading?: boolean;
    /** Below the rows while `loading`. */
    loadingComponent?: ReactNode;
    /**
     * Shown when there are no lines, even while `loading`. A section without rows still has its
     * header as a line, so it keeps this hidden.
     */
    noResults?: ReactNode;
    shouldRenderSeparator?: boolean;
    testID?: string;
}

interface FlatProps<T> {
    listType?: typeof FLATLIST;
    data: T[];
    canRefresh?: boolean;
    refreshing?: boolean;
    onRefresh?: () => void;
}

interface SectionProps<T> {
    listType: typeof SECTIONLIST;
    data: ListSection<T>[];
}

/** A row, or the header of the rows that follow. */
type Line<T> = {item: T; isFirst: boolean} | {header: string};

/**
 * Counts from the start of the given array, so in a list with sections the first row below each
 * header has no separator.
 */
const rowsOf = <T,>(items: T[]): Line<T>[] => items.map((item, index) => ({item, isFirst: index === 0}));

function rowProps<T extends ListItem>(item: T): RowProps<T> {
    if (typeof item === 'string') {
        return {id: item, item};
    }
    const {id, key, value, selected, disableSelect} = item;
    // The first field that is set wins: {key: 'en', value: 'English'} gets the id 'en'. Items with
    // none of the three would share the id '' and so the same React key.
    const row = {id: id ?? key ?? value ?? '', item, selected};
    // `enabled` is left out, not set to undefined, if the item doesn't say, so the row component
    // can tell the two cases apart. A `disableSelect` of false gives true.
    return disableSelect === undefined ? row : {...row, enabled: !disableSelect};
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    list: {
        flex: 1,
        minHeight: 0,
        overflowY: 'auto',
        paddingBottom: 'calc(20px + var(--inset-bottom))',
        background: theme.centerChannelBg,
        color: theme.centerChannelColor,
        colorScheme: getKeyboardAppearanceFromTheme(theme),
    },
    header: {
        padding: '4px 16px',
        background: changeOpacity(theme.centerChannelColor, 0.07),
        fontSize: 14,
        fontWeight: 600,
        lineHeight: 20,
    },
    separated: {borderTop: `1px solid ${separator(theme)}`},
    footer: {padding: '16px 0'},
}));

/** The list of the people and channel pickers. It draws the rows in view alone, however many there are. */
export function CustomList<T extends ListItem>(props: Props<T> & (FlatProps<T> | SectionProps<T>)) {
    // `data` and `listType` are taken from the props together, so that a check of `listType` also
    // tells TypeScript which kind of data it has.
    const {data, listType, renderItem, onRowPress, selectable, onLoadMore, shouldRenderSeparator = true} = props;
    const styles = getStyles(useTheme());
    const rows = useRef<VirtualizerHandle>(null);
    // A ref, because it changes with each scroll event and must not cause a render.
    const previousOffset = useRef(0);
    const lines = useMemo(
        () =>
            listType === SECTIONLIST
                ? data.flatMap(section => [{header: section.id}, ...rowsOf(section.data)])
                : rowsOf(data),
        [data, listType],
    );

    const onScroll = (offset: number) => {
        // Both sizes are 0 as long as the virtualizer has no handle.
        const {scrollSize: contentHeight = 0, viewportSize: listHeight = 0} = rows.current ?? {};
        if (isNearEnd({offset, previousOffset: previousOffset.current, contentHeight, listHeight})) {
            onLoadMore?.();
        }
        // Updated only after the check, which needs the offset of the event before this one.
        previousOffset.current = offset;
    };

    const list = (
        // The browser takes a touch over when it becomes a scroll.
        <div className={styles.list} data-testid={props.testID} onPointerCancel={dismissKeyboard}>
            <Virtualizer ref={rows} as="ul" item="li" data={lines} onScroll={onScroll}>
                {line => {
                    // Tests the line and not the item, so an item with a field called `header` is
                    // still a row. The prefix in the key keeps a section apart from a row with the
                    // same id.
                    if ('header' in line) {
                        return (
                            <h2 key={`header ${line.header}`} className={styles.header}>
                                {line.header}
                            </h2>
                        );
                    }
                    const row = {...rowProps(line.item), selectable, onPress: onRowPress};
                    return (
                        <div
                            key={row.id}
                            className={shouldRenderSeparator && !line.isFirst ? styles.separated : undefined}
                        >
                            {renderItem(row)}
                        </div>
                    );
                }}
            </Virtualizer>
            {lines.length === 0 && props.noResults}
            {props.loading && <div className={styles.footer}>{props.loadingComponent}</div>}
        </div>
    );
    // Only a flat list can be refreshed, and it can unless `canRefresh` is exactly false: leaving
    // it out keeps the pull gesture.
    if (listType === SECTIONLIST || props.canRefresh === false) {
        return list;
    }
    return (
        <PullToRefresh isInverted={false} refreshing={props.refreshing} onRefresh={props.onRefresh}>
            {list}
        </PullToRefresh>
    );
}
