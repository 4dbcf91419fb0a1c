import {memo, useCallback, useState} from 'react';
import {holdsPosts} from '@/model/posts/list_items';
import {ListRow, type RowLook} from './list_row';
import type {PageWatcher} from './page_watcher';
import {keyOf, type ListPage} from './pages';
import styles from './post_list.module.css';
import type {RowWatcher} from './row_watcher';

interface Props {
    page: ListPage;
    /** The last item before the page that is no line. */
    previousItem?: string;
    isDrawn: boolean;
    watcher: PageWatcher;
    watchRow: RowWatcher['watch'];
    look: RowLook;
}

/** What a row takes until its page was drawn once. */
const ROW_HEIGHT = 110;

/** Some rows of the list. Far from the view they are left out, and the page stays as high as it was. */
export const Page = memo(function Page({page: {key, items}, previousItem, isDrawn, watcher, watchRow, look}: Props) {
    /** 0 while its rows are drawn. */
    const [height, setHeight] = useState(isDrawn ? 0 : items.length * ROW_HEIGHT);
    const ref = useCallback(
        (element: HTMLOListElement) =>
            watcher.watch(element, key, (isNear, now = 0) => setHeight(kept => (isNear ? 0 : kept || now))),
        [watcher, key],
    );
    return (
        <ol ref={ref} className={styles.page} data-page style={{height: height || undefined}}>
            {height === 0 &&
                items.map((item, index) => (
                    <li key={keyOf(item)} ref={watchRow} data-item={item}>
                        <ListRow
                            item={item}
                            previousItem={
                                holdsPosts(item)
                                    ? (items.slice(0, index).findLast(holdsPosts) ?? previousItem)
                                    : undefined
                            }
                            look={look}
                        />
                    </li>
                ))}
        </ol>
    );
});
