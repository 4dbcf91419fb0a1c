import {dismissKeyboard} from '@platform/keyboard';
import {
    createContext,
    Fragment,
    type ReactElement,
    type ReactNode,
    type Ref,
    useContext,
    useImperativeHandle,
    useLayoutEffect,
    useMemo,
    useRef,
    useState,
} from 'react';
import {type CustomItemComponentProps, Virtualizer, type VirtualizerHandle} from 'virtua';
import {SectionHeader} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './custom_list.module.css';
import {PullToRefresh} from './pull_to_refresh';
import {reportTouchEnd} from './report_touch_end';
import {useKeptRows} from './use_kept_rows';
import {useLoadMore} from './use_load_more';
import {useResultAnnouncement} from './use_result_announcement';

/*
 * This folder has the long lists of pickers. Start with `CustomList` in this file, which renders only the rows in view.
 * `PagedList` adds loading, empty and failed states to it, and `useSteadyRows` is for lists that change while messages
 * arrive. The message list is in post_list.
 */

/** The types of a `CustomList`: one with rows, and one with sections of rows. */
export const FLATLIST = 'flat';
export const SECTIONLIST = 'section';

/** The data of a row. A text is its own id. The id of an object is the first of `id`, `key` and `value` that is set. */
export type ListItem =
    string | {id?: string; key?: string; value?: string; selected?: boolean; disableSelect?: boolean};

export interface ListSection<T> {
    /** The key of the section, which is also the text of its default header. */
    id: string;
    data: T[];
}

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
    /** Passed to `renderItem` as `onPress`. The list itself handles no presses. */
    onRowPress?: RowProps<T>['onPress'];
    selectable?: boolean;
    /** Called repeatedly while the user scrolls near the end or the rows don't fill the view. */
    onLoadMore?: () => void;
    loading?: boolean;
    /** Shown below the rows while `loading`. */
    loadingComponent?: ReactNode;
    /** If the rows are the results of a search, its term. Screen readers then read out how many there are. */
    searchTerm?: string;
    /** Shown while there are no rows, also before they are loaded. */
    noResults?: ReactNode;
    shouldRenderSeparator?: boolean;
    /** The row at the top when the list opens. */
    initialIndex?: number;
    /** Called with the scroll offset. */
    onScroll?: (offset: number) => void;
    /** Makes the list itself a stop of the Tab key. Needed for scrolling by key if no row can have the focus. */
    focusable?: boolean;
    /** The element that scrolls. */
    ref?: Ref<HTMLDivElement>;
    /** Finds rows and scrolls to them. Headers count as rows. */
    rowsRef?: Ref<VirtualizerHandle>;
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
    /** By default, the header shows the section's id. */
    renderHeader?: (sectionId: string) => ReactElement;
    /** Returns the press handler of a row by its index in the section. Replaces `onRowPress`. */
    onRowSelect?: (sectionId: string, index: number) => RowProps<T>['onPress'];
    /** Keeps the header of a section at the top while its rows scroll. */
    hasStickyHeaders?: boolean;
}

export type CustomListProps<T> = Props<T> & (FlatProps<T> | SectionProps<T>);

/** A row with its index in the section, or a section header. */
type Line<T> = {item: T; sectionId: string; index: number} | {header: string};

const toLines = <T,>(items: T[], sectionId = ''): Line<T>[] => items.map((item, index) => ({item, sectionId, index}));

function getRowProps<T extends ListItem>(item: T): RowProps<T> {
    if (typeof item === 'string') {
        return {id: item, item};
    }
    const {id, key, value, selected, disableSelect} = item;
    const row = {id: id ?? key ?? value ?? '', item, selected};
    return disableSelect === undefined ? row : {...row, enabled: !disableSelect};
}

/** The index of the section header that sticks to the top while its rows scroll, or -1. */
const StickyIndex = createContext(-1);

function ListLine({children, style, index, ref}: CustomItemComponentProps) {
    const isSticky = useContext(StickyIndex) === index;
    return (
        <li
            ref={ref}
            className={isSticky ? styles.sticky : undefined}
            style={isSticky ? undefined : style}
            data-index={index}
        >
            {children}
        </li>
    );
}

const renderDefaultHeader = (sectionId: string) => <SectionHeader>{sectionId}</SectionHeader>;

/**
 * A list that renders only the rows in view, either flat or with sections. A flat list with `onRefresh` can be pulled
 * down to refresh.
 */
export function CustomList<T extends ListItem>(props: CustomListProps<T>) {
    const {data, listType, renderItem, onRowPress, selectable, onLoadMore, shouldRenderSeparator = true} = props;
    const text = useText();
    const rows = useRef<VirtualizerHandle>(null);
    useImperativeHandle<VirtualizerHandle | null, VirtualizerHandle | null>(props.rowsRef, () => rows.current);
    const [stickyIndex, setStickyIndex] = useState(-1);
    const {keptRows, onFocus} = useKeptRows();
    const renderHeader = (listType === SECTIONLIST && props.renderHeader) || renderDefaultHeader;
    const onRowSelect = listType === SECTIONLIST ? props.onRowSelect : undefined;
    const hasStickyHeaders = listType === SECTIONLIST && props.hasStickyHeaders;
    const lines = useMemo(
        () =>
            listType === SECTIONLIST
                ? data.flatMap(section => [{header: section.id}, ...toLines(section.data, section.id)])
                : toLines(data),
        [data, listType],
    );

    const {searchTerm} = props;
    const count = searchTerm ? lines.filter(line => 'item' in line).length : 0;
    useResultAnnouncement(count ? text('mobile.search.results', {count, hasMore: false}) : '', searchTerm);

    const {end, handleScroll} = useLoadMore(onLoadMore);
    const {initialIndex = 0} = props;
    useLayoutEffect(() => {
        if (initialIndex > 0) {
            rows.current?.scrollToIndex(initialIndex);
        }
    }, [initialIndex]);

    const updateStickyIndex = () => {
        const {scrollOffset = 0} = rows.current ?? {};
        if (hasStickyHeaders) {
            const firstLine = rows.current?.findItemIndex(scrollOffset) ?? 0;
            setStickyIndex(
                scrollOffset > 0 ? lines.findLastIndex((line, index) => index <= firstLine && 'header' in line) : -1,
            );
        }
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: new rows can move the headers
    useLayoutEffect(updateStickyIndex, [lines]);

    const onScroll = (offset: number) => {
        const {scrollSize: contentHeight = 0, viewportSize: listHeight = 0} = rows.current ?? {};
        handleScroll({offset, contentHeight, listHeight});
        updateStickyIndex();
        props.onScroll?.(offset);
    };

    const list = (
        // The browser cancels the pointer when a touch becomes a scroll.
        // biome-ignore lint/a11y/noStaticElementInteractions: the list only remembers which row has the focus.
        <div
            ref={props.ref}
            className={concatStyles('column', styles.list)}
            data-testid={props.testID}
            tabIndex={props.focusable ? 0 : undefined}
            onPointerCancel={dismissKeyboard}
            onFocus={onFocus}
            onTouchStart={reportTouchEnd}
        >
            <StickyIndex value={stickyIndex}>
                <Virtualizer
                    ref={rows}
                    as="ul"
                    item={ListLine}
                    data={lines}
                    // The row below the header is the next one for screen readers. The one above it may have been the header
                    // until a row moved, and has to be measured again.
                    keepMounted={
                        stickyIndex < 1 ? keptRows : [stickyIndex - 1, stickyIndex, stickyIndex + 1, ...keptRows]
                    }
                    onScroll={onScroll}
                >
                    {line => {
                        if ('header' in line) {
                            return <Fragment key={`header ${line.header}`}>{renderHeader(line.header)}</Fragment>;
                        }
                        const onPress = onRowSelect ? onRowSelect(line.sectionId, line.index) : onRowPress;
                        const row = {...getRowProps(line.item), selectable, onPress};
                        return (
                            <div
                                key={row.id}
                                className={shouldRenderSeparator && line.index > 0 ? styles.separated : undefined}
                            >
                                {renderItem(row)}
                            </div>
                        );
                    }}
                </Virtualizer>
            </StickyIndex>
            <div ref={end} />
            {lines.length === 0 && props.noResults}
            {props.loading && <div className={styles.footer}>{props.loadingComponent}</div>}
        </div>
    );
    if (listType === SECTIONLIST || props.canRefresh === false) {
        return list;
    }
    return (
        <PullToRefresh isInverted={false} refreshing={props.refreshing} onRefresh={props.onRefresh}>
            {list}
        </PullToRefresh>
    );
}
