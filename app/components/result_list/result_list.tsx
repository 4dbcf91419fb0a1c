import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, useRef} from 'react';
import {Virtualizer, type VirtualizerHandle} from 'virtua';
import {isNearEnd} from '@/components/list/custom_list_rules';
import {useListEnd} from '@/components/list/use_list_end';
import styles from './result_list.module.css';
import {type ResultLook, SearchResultPost} from './search_result_post';

interface Props {
    postIds: readonly string[];
    /** The same object as long as it says the same. */
    look: ResultLook;
    /** Scrolls along above the first post. */
    header?: ReactNode;
    footer?: ReactNode;
    onLoadMore?: () => void;
    ref?: Ref<VirtualizerHandle>;
    testID?: string;
}

/** Of a short message with its day and its channel: until they are measured, no more rows are drawn than fit. */
const USUAL_HEIGHT = 140;

/** Posts that were looked for, of any channel. */
export function ResultList({postIds, look, header, footer, onLoadMore, ref, testID}: Props) {
    const frame = useRef<HTMLDivElement>(null);
    const previousOffset = useRef(0);
    const end = useListEnd(onLoadMore);
    const onScroll = (offset: number) => {
        const {scrollHeight: contentHeight = 0, clientHeight: listHeight = 0} = frame.current ?? {};
        if (isNearEnd({offset, previousOffset: previousOffset.current, contentHeight, listHeight})) {
            onLoadMore?.();
        }
        previousOffset.current = offset;
    };
    return (
        <div ref={frame} className={styles.list} onPointerCancel={dismissKeyboard} data-testid={testID}>
            <Virtualizer ref={ref} itemSize={USUAL_HEIGHT} onScroll={onScroll}>
                {header}
                {postIds.map(postId => (
                    <SearchResultPost key={postId} postId={postId} look={look} />
                ))}
                {footer}
            </Virtualizer>
            <div ref={end} />
        </div>
    );
}
