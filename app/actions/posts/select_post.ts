import type {ActionOf} from '@/store/actions';

/** Sets the post whose thread is open, or none with an empty id. */
export const selectPost = (data: string): ActionOf<'RECEIVED_POST_SELECTED'> => ({
    type: 'RECEIVED_POST_SELECTED',
    data,
});

/** Sets the post that an open permalink leads to, or none with an empty id. */
export const selectFocusedPostId = (data: string): ActionOf<'RECEIVED_FOCUSED_POST'> => ({
    type: 'RECEIVED_FOCUSED_POST',
    data,
});
