/*
 * Puts a second level of chunks above the pages: the group and each of its pages call `useChunk`
 * with the same `renderer`, so pages mount only once their group is rendered.
 */
import {memo} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {GROUP_SIZE, type PageGroup} from './pages';
import {type ChunkProps, getHeight, PostListPage} from './post_list_page';
import {useChunk} from './use_chunk';

/** Some pages of the list. While they are far from the view, an empty box of the same height replaces them. */
export const PostListPageGroup = memo(function PostListPageGroup({
    group: {key, items: pages},
    previousItem,
    ...common
}: ChunkProps & {group: PageGroup}) {
    const {isInitialPage, renderer} = common;
    // In a full group without an initial page, the page heights are added up: a page last measured
    // at 900 px and an unmeasured one of 10 items contribute 900 + 10 * 110 = 2000.
    const {isRendered, box} = useChunk(renderer, key, () =>
        pages.length < GROUP_SIZE || pages.some(isInitialPage)
            ? 0
            : pages.reduce((height, page) => height + getHeight(page, renderer), 0),
    );
    return (
        <div {...box}>
            {isRendered &&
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
