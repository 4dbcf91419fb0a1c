import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, useRef} from 'react';
import {type CustomItemComponentProps, Virtualizer, type VirtualizerHandle} from 'virtua';
import {reportTouchEnd} from '@/components/list/report_touch_end';
import {useKeptRows} from '@/components/list/use_kept_rows';
import {useLoadMore} from '@/components/list/use_load_more';
import styles from './result_list.module.css';
import {type ResultLook, SearchResultPost} from './search_result_post';

interface Props {
    postIds: readonly string[];
    /** Must be a stable object, or else all posts render again. */
    look: ResultLook;
    /** Shown above the first post. It scrolls with the posts. */
    header?: ReactNode;
    footer?: ReactNode;
    onLoadMore?: () => void;
    ref?: Ref<VirtualizerHandle>;
    testID?: string;
}

/** The height of a row until it is measured: that of a short post with its date and channel. */
const ESTIMATED_ROW_HEIGHT_PX = 140;

const ResultRow = ({children, style, index, ref}: CustomItemComponentProps) => (
    <div ref={ref} style={style} data-index={index}>
        {children}
    </div>
);

/** A list of posts outside of their channels, such as search results, saved or pinned posts. */
export function ResultList({postIds, look, header, footer, onLoadMore, ref, testID}: Props) {
    const frame = useRef<HTMLElement>(null);
    const {end, handleScroll} = useLoadMore(onLoadMore);
    const {keptRows, onFocus} = useKeptRows();
    const onScroll = (offset: number) => {
        const {scrollHeight: contentHeight = 0, clientHeight: listHeight = 0} = frame.current ?? {};
        handleScroll({offset, contentHeight, listHeight});
    };
    return (
        <main
            ref={frame}
            className={styles.list}
            onPointerCancel={dismissKeyboard}
            onFocus={onFocus}
            onTouchStart={reportTouchEnd}
            data-testid={testID}
        >
            <Virtualizer
                ref={ref}
                item={ResultRow}
                itemSize={ESTIMATED_ROW_HEIGHT_PX}
                keepMounted={keptRows}
                onScroll={onScroll}
            >
                {header}
                {postIds.map(postId => (
                    <SearchResultPost key={postId} postId={postId} look={look} />
                ))}
                {footer}
            </Virtualizer>
            <div ref={end} />
        </main>
    );
}
