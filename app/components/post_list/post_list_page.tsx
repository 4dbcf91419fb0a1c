import {memo} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import type {ChunkRenderer} from './chunk_renderer';
import {ListRow, type RowOptions} from './list_row';
import {getItemKey, type ListPage} from './pages';
import styles from './post_list.module.css';
import type {RowWatcher} from './row_watcher';
import {useChunk} from './use_chunk';

/** The props that pages and groups share. */
export interface ChunkProps {
    /** The last item before the chunk that is not a separator. */
    previousItem?: string;
    /** Whether a page is rendered when the list opens. */
    isInitialPage: (page: ListPage) => boolean;
    renderer: ChunkRenderer;
    watchRow: RowWatcher['watch'];
    rowOptions: RowOptions;
}

/** The estimated height of a row that was not rendered yet. */
const ROW_HEIGHT_PX = 110;

/** Returns the last height of a page in pixels, or an estimate if it was not rendered yet. */
export const getHeight = (page: ListPage, {heights}: ChunkRenderer): number =>
    heights.get(page.key) ?? page.items.length * ROW_HEIGHT_PX;

/** A page of the list, which renders its rows while it is near the view. */
export const PostListPage = memo(function PostListPage({
    page,
    previousItem,
    isInitialPage,
    renderer,
    watchRow,
    rowOptions,
}: ChunkProps & {page: ListPage}) {
    const {isRendered, box} = useChunk(renderer, page.key, () => (isInitialPage(page) ? 0 : getHeight(page, renderer)));
    return (
        <ol {...box} className={styles.page}>
            {isRendered &&
                page.items.map((item, index) => (
                    <li key={getItemKey(item)} ref={watchRow} data-item={item}>
                        <ListRow
                            item={item}
                            previousItem={
                                containsPosts(item)
                                    ? (page.items.slice(0, index).findLast(containsPosts) ?? previousItem)
                                    : undefined
                            }
                            rowOptions={rowOptions}
                        />
                    </li>
                ))}
        </ol>
    );
});
