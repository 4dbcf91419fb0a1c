import {searchPostsWithParams} from '@/actions/search/search_posts';
import type {ActionOf} from '@/store/actions';

/** Like `searchPostsWithParams`, for the first page. With `isOrSearch`, one matching word is enough. */
export const searchPosts = (teamId: string, terms: string, isOrSearch = false, includeDeletedChannels = false) =>
    searchPostsWithParams(teamId, {
        terms,
        is_or_search: isOrSearch,
        include_deleted_channels: includeDeletedChannels,
    });

/** Stores the text of the search field, without searching for it. */
export const handleSearchDraftChanged = (text: string): ActionOf<'SEARCH_DRAFT_CHANGED'> => ({
    type: 'SEARCH_DRAFT_CHANGED',
    text,
});

/** Removes the loaded list of pinned posts from the store. The posts stay pinned. */
export const clearPinnedPosts = (channelId: string): ActionOf<'REMOVE_SEARCH_PINNED_POSTS'> => ({
    type: 'REMOVE_SEARCH_PINNED_POSTS',
    data: {channelId},
});
