/*
 * Loads the server's custom emoji one page at a time, with the number of the next page kept in the
 * store. Loading a full page raises that number, which changes the load's key and action for the
 * next call.
 */
import {getCustomEmojis, incrementEmojiPickerPage} from '@/actions/emojis/custom_emojis';
import type {AsyncAction} from '@/actions/server_call';
import {useNextPage} from '@/hooks/use_next_page';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';

const PAGE_SIZE = 200;

const loadPage =
    (page: number): AsyncAction<CustomEmojiRecord[]> =>
    async dispatch => {
        const result = await dispatch(getCustomEmojis(page, PAGE_SIZE));
        // A full page may have a successor. A shorter page, or a result without data, leaves the
        // number unchanged.
        if (result.data?.length === PAGE_SIZE) {
            dispatch(incrementEmojiPickerPage());
        }
        return result;
    };

/** Returns functions that load the server's custom emoji page by page. `missingPages` tells whether there are more. */
export function useCustomEmojiPages() {
    const isEnabled = useSelector(state => getConfig(state).EnableCustomEmoji === 'true');
    const page = useSelector(state => state.views.emoji.emojiPickerCustomPage);
    const load = isEnabled ? {key: `page ${page} of the custom emoji`, run: loadPage(page)} : undefined;
    const {data: lastPage, loadMore} = useNextPage(load);
    // Past page 0, `loadFirstPage` does nothing, so repeated jumps to the section don't fetch
    // further pages.
    return {missingPages: isEnabled && !lastPage, loadMore, loadFirstPage: () => page === 0 && loadMore()};
}
