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
import {concatStyles} from '@/styles/class_names';
import styles from './custom_list.module.css';
import {isNearEnd} from './custom_list_rules';
import {PullToRefresh} from './pull_to_refresh';
import {useListEnd} from './use_list_end';

export const FLATLIST = 'flat';
export const SECTIONLIST = 'section';

export type ListItem =
    string | {id?: string; key?: string; value?: string; selected?: boolean; disableSelect?: boolean};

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
    /** Asked for more rows, again and again, while the user scrolls near the end or the rows don't fill the view. */
    onLoadMore?: () => void;
    loading?: boolean;
    /** Below the rows while `loading`. */
    loadingComponent?: ReactNode;
    noResults?: ReactNode;
    shouldRenderSeparator?: boolean;
    /** The row with which the list opens. */
    initialIndex?: number;
    /** Told how far the list is scrolled down. */
    onScroll?: (offset: number) => void;
    /** What scrolls. */
    ref?: Ref<HTMLDivElement>;
    /** Finds rows and goes to them. Each header counts as one. */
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
    /** Its text alone when left out. */
    renderHeader?: (sectionId: string) => ReactElement;
}

export type CustomListProps<T> = Props<T> & (FlatProps<T> | SectionProps<T>);

/** A row, or the header of the rows that follow. */
type Line<T> = {item: T; isFirst: boolean} | {header: string};

const rowsOf = <T,>(items: T[]): Line<T>[] => items.map((item, index) => ({item, isFirst: index === 0}));

function rowProps<T extends ListItem>(item: T): RowProps<T> {
    if (typeof item === 'string') {
        return {id: item, item};
    }
    const {id, key, value, selected, disableSelect} = item;
    const row = {id: id ?? key ?? value ?? '', item, selected};
    return disableSelect === undefined ? row : {...row, enabled: !disableSelect};
}

/** The line whose header stays in sight while the rows below it scroll. */
const StuckLine = createContext(-1);

function ListLine({children, style, index, ref}: CustomItemComponentProps) {
    const isStuck = useContext(StuckLine) === index;
    return (
        <li ref={ref} className={isStuck ? styles.stuck : undefined} style={isStuck ? undefined : style}>
            {children}
        </li>
    );
}

const plainHeader = (sectionId: string) => <SectionHeader>{sectionId}</SectionHeader>;

/** The list of the people and channel pickers. It draws the rows in view alone, however many there are. */
export function CustomList<T extends ListItem>(props: CustomListProps<T>) {
    const {data, listType, renderItem, onRowPress, selectable, onLoadMore, shouldRenderSeparator = true} = props;
    const rows = useRef<VirtualizerHandle>(null);
    useImperativeHandle<VirtualizerHandle | null, VirtualizerHandle | null>(props.rowsRef, () => rows.current);
    const previousOffset = useRef(0);
    const [stuckLine, setStuckLine] = useState(-1);
    const renderHeader = (listType === SECTIONLIST && props.renderHeader) || plainHeader;
    const lines = useMemo(
        () =>
            listType === SECTIONLIST
                ? data.flatMap(section => [{header: section.id}, ...rowsOf(section.data)])
                : rowsOf(data),
        [data, listType],
    );

    const end = useListEnd(onLoadMore);
    const {initialIndex = 0} = props;
    useLayoutEffect(() => {
        if (initialIndex > 0) {
            rows.current?.scrollToIndex(initialIndex);
        }
    }, [initialIndex]);

    const onScroll = (offset: number) => {
        const {scrollSize: contentHeight = 0, viewportSize: listHeight = 0} = rows.current ?? {};
        if (isNearEnd({offset, previousOffset: previousOffset.current, contentHeight, listHeight})) {
            onLoadMore?.();
        }
        previousOffset.current = offset;
        const firstLine = rows.current?.findItemIndex(offset) ?? 0;
        setStuckLine(offset > 0 ? lines.findLastIndex((line, index) => index <= firstLine && 'header' in line) : -1);
        props.onScroll?.(offset);
    };

    const list = (
        // The browser takes a touch over when it becomes a scroll.
        <div
            ref={props.ref}
            className={concatStyles('column', styles.list)}
            data-testid={props.testID}
            onPointerCancel={dismissKeyboard}
        >
            <StuckLine value={stuckLine}>
                <Virtualizer
                    ref={rows}
                    as="ul"
                    item={ListLine}
                    data={lines}
                    keepMounted={stuckLine < 0 ? undefined : [stuckLine]}
                    onScroll={onScroll}
                >
                    {line => {
                        if ('header' in line) {
                            return <Fragment key={`header ${line.header}`}>{renderHeader(line.header)}</Fragment>;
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
            </StuckLine>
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
