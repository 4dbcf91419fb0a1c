import {memo} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {ListRow, type RowLook} from './list_row';
import {getItemKey, type ListPage} from './pages';
import styles from './post_list.module.css';
import type {RowWatcher} from './row_watcher';
import type {StretchWatcher} from './stretch_watcher';
import {useStretch} from './use_stretch';

/** The props that pages and chapters share. */
export interface StretchProps {
    /** The last item before the stretch that is not a separator. */
    previousItem?: string;
    /** Whether a page is rendered when the list opens. */
    isDrawnFirst: (page: ListPage) => boolean;
    watcher: StretchWatcher;
    watchRow: RowWatcher['watch'];
    look: RowLook;
}

/** The estimated height of a row that was not rendered yet. */
const ROW_HEIGHT_PX = 110;

export const getHeight = (page: ListPage, {heights}: StretchWatcher): number =>
    heights.get(page.key) ?? page.items.length * ROW_HEIGHT_PX;

/** A page of the list, which renders its rows while it is near the view. */
export const PostListPage = memo(function PostListPage({
    page,
    previousItem,
    isDrawnFirst,
    watcher,
    watchRow,
    look,
}: StretchProps & {page: ListPage}) {
    const {isDrawn, box} = useStretch(watcher, page.key, () => (isDrawnFirst(page) ? 0 : getHeight(page, watcher)));
    return (
        <ol {...box} className={styles.page}>
            {isDrawn &&
                page.items.map((item, index) => (
                    <li key={getItemKey(item)} ref={watchRow} data-item={item}>
                        <ListRow
                            item={item}
                            previousItem={
                                containsPosts(item)
                                    ? (page.items.slice(0, index).findLast(containsPosts) ?? previousItem)
                                    : undefined
                            }
                            look={look}
                        />
                    </li>
                ))}
        </ol>
    );
});
