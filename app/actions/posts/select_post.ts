import type {ActionOf} from '@/store/actions';

/** Stores which thread is open, or none with an empty id. Use `openThread` to open one. */
export const selectPost = (data: string): ActionOf<'RECEIVED_POST_SELECTED'> => ({
    type: 'RECEIVED_POST_SELECTED',
    data,
});

/** Stores which linked post is open, or none with an empty id. Use `showPermalink` to open one. */
export const selectFocusedPostId = (data: string): ActionOf<'RECEIVED_FOCUSED_POST'> => ({
    type: 'RECEIVED_FOCUSED_POST',
    data,
});
