/*
 * Draws the pages of a chapter while useStretch says so, and otherwise leaves an empty box. Its
 * height callback adds up the heights of the pages, but gives 0 for a chapter that is not full yet
 * or has a page to be drawn first.
 */
import {memo} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {CHAPTER_SIZE, type Chapter} from './pages';
import {getHeight, PostListPage, type StretchProps} from './post_list_page';
import {useStretch} from './use_stretch';

/** A chapter of the list, which renders its pages while it is near the view. */
export const ListChapter = memo(function ListChapter({
    chapter: {key, items: pages},
    previousItem,
    ...common
}: StretchProps & {chapter: Chapter}) {
    const {isDrawnFirst, watcher} = common;
    const {isDrawn, box} = useStretch(watcher, key, () =>
        pages.length < CHAPTER_SIZE || pages.some(isDrawnFirst)
            ? 0
            : pages.reduce((height, page) => height + getHeight(page, watcher), 0),
    );
    // Pages run from older to newer, so the post before a page is the last one of the page above
    // it. The first page takes it from the chapter's own `previousItem`.
    return (
        <div {...box}>
            {isDrawn &&
                pages.map((page, index) => (
                    <PostListPage
                        key={page.key}
                        page={page}
                        previousItem={index ? pages[index - 1]?.items.findLast(containsPosts) : previousItem}
                        {...common}
                    />
                ))}
        </div>
    );
});
