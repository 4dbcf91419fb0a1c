import type {ActionOf} from '@/store/actions';

/* Actions that change the state of the channel screen. */

type SelectChannel = ActionOf<'SELECT_CHANNEL'>;

/**
 * Changes the current channel in the store, without loading it; "" clears it. Use `handleSelectChannel` to open a
 * channel. With `extra`, the store also remembers the visit, for example as the last one in the team.
 */
export const selectChannel = (channelId: string, extra?: SelectChannel['extra']): SelectChannel => ({
    type: 'SELECT_CHANNEL',
    data: channelId,
    extra,
});

/** Sets the title to show until the next channel is open. */
export const setChannelDisplayName = (displayName?: string): ActionOf<'SET_CHANNEL_DISPLAY_NAME'> => ({
    type: 'SET_CHANNEL_DISPLAY_NAME',
    displayName,
});

/** Shows or hides a placeholder in place of the current channel, while `setChannelDisplayName` has set a title. */
export const setChannelLoading = (loading = true): ActionOf<'SET_CHANNEL_LOADER'> => ({
    type: 'SET_CHANNEL_LOADER',
    loading,
});

/** Shows or hides the retry bar, which says that the posts of the current channel failed to load. */
export const setChannelRetryFailed = (failed = true): ActionOf<'SET_CHANNEL_RETRY_FAILED'> => ({
    type: 'SET_CHANNEL_RETRY_FAILED',
    failed,
});

/** Stores whether the server may have older posts of the current channel. */
export const setLoadMorePostsVisible = (visible: boolean): ActionOf<'SET_LOAD_MORE_POSTS_VISIBLE'> => ({
    type: 'SET_LOAD_MORE_POSTS_VISIBLE',
    data: visible,
});

/** Removes the number of new messages. The line above them stays until the next one. */
export const resetUnreadMessageCount = (channelId: string): ActionOf<'SET_UNREAD_MSG_COUNT'> => ({
    type: 'SET_UNREAD_MSG_COUNT',
    data: {channelId, count: 0},
});

/** Removes the line above the new messages, and their number. */
export const newMessagesLineRemoved = (channelId: string): ActionOf<'SET_UNREAD_MSG_COUNT'> => ({
    type: 'SET_UNREAD_MSG_COUNT',
    data: {channelId, count: 0, viewedAt: 0},
});
