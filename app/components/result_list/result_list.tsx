import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, useRef} from 'react';
import {Virtualizer, type VirtualizerHandle} from 'virtua';
import {isNearEnd} from '@/components/list/custom_list_rules';
import {useListEnd} from '@/components/list/use_list_end';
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

/** The height of a short post with its date and channel, which rows are assumed to have until they are measured. */
const USUAL_HEIGHT = 140;

/** A list of posts from several channels, such as search results or saved posts. */
export function ResultList({postIds, look, header, footer, onLoadMore, ref, testID}: Props) {
    const frame = useRef<HTMLElement>(null);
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
        <main ref={frame} className={styles.list} onPointerCancel={dismissKeyboard} data-testid={testID}>
            <Virtualizer ref={ref} itemSize={USUAL_HEIGHT} onScroll={onScroll}>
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
