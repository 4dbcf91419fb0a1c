import type {ActionOf} from '@/store/actions';

/* What the channel screen keeps in the store. */

/** Stands in for the name of the channel until another one is selected. */
export const setChannelDisplayName = (displayName?: string): ActionOf<'SET_CHANNEL_DISPLAY_NAME'> => ({
    type: 'SET_CHANNEL_DISPLAY_NAME',
    displayName,
});

/** Whether the current channel's posts could not be fetched, which the screen offers to try again. */
export const setChannelRetryFailed = (failed = true): ActionOf<'SET_CHANNEL_RETRY_FAILED'> => ({
    type: 'SET_CHANNEL_RETRY_FAILED',
    failed,
});

/** Whether the current channel may have older posts than those in the store. */
export const setLoadMorePostsVisible = (visible: boolean): ActionOf<'SET_LOAD_MORE_POSTS_VISIBLE'> => ({
    type: 'SET_LOAD_MORE_POSTS_VISIBLE',
    data: visible,
});

export const resetUnreadMessageCount = (channelId: string): ActionOf<'SET_UNREAD_MSG_COUNT'> => ({
    type: 'SET_UNREAD_MSG_COUNT',
    data: {channelId, count: 0},
});
