import type {ActionOf} from '@/store/actions';

/** The post whose thread is open; the empty id for none. */
export const selectPost = (data: string): ActionOf<'RECEIVED_POST_SELECTED'> => ({
    type: 'RECEIVED_POST_SELECTED',
    data,
});

/** The post that a permalink leads to. */
export const selectFocusedPostId = (data: string): ActionOf<'RECEIVED_FOCUSED_POST'> => ({
    type: 'RECEIVED_FOCUSED_POST',
    data,
});
