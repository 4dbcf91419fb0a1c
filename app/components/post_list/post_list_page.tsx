import {memo} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {ListRow, type RowLook} from './list_row';
import {keyOf, type ListPage} from './pages';
import styles from './post_list.module.css';
import type {RowWatcher} from './row_watcher';
import type {StretchWatcher} from './stretch_watcher';
import {useStretch} from './use_stretch';

/** What pages and chapters take alike. */
export interface StretchProps {
    /** The last item before it that is no line. */
    previousItem?: string;
    /** Whether a page is drawn from the start. */
    isDrawnFirst: (page: ListPage) => boolean;
    watcher: StretchWatcher;
    watchRow: RowWatcher['watch'];
    look: RowLook;
}

/** What a row takes until its page was drawn once. */
const ROW_HEIGHT = 110;

export const heightOf = (page: ListPage, {heights}: StretchWatcher): number =>
    heights.get(page.key) ?? page.items.length * ROW_HEIGHT;

/** Some rows of the list. */
export const PostListPage = memo(function PostListPage({
    page,
    previousItem,
    isDrawnFirst,
    watcher,
    watchRow,
    look,
}: StretchProps & {page: ListPage}) {
    const {isDrawn, box} = useStretch(watcher, page.key, () => (isDrawnFirst(page) ? 0 : heightOf(page, watcher)));
    return (
        <ol {...box} className={styles.page}>
            {isDrawn &&
                page.items.map((item, index) => (
                    <li key={keyOf(item)} ref={watchRow} data-item={item}>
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
