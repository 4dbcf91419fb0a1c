import {type Consequences, type NewPostData, readEvent} from '@/actions/live/events';
import {handleEvent} from '@/actions/live/handle_event';
import {handleNewPostEvent} from '@/actions/live/post_events';
import type {Frame} from '@/actions/live/server_frame';
import type {AsyncAction} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import type {Thunk} from '@/store/store';

/** Handles a "posted" message of the server, wherever it comes from. */
export const handleNewPost = (message: Frame): AsyncAction => handleEvent({...message, event: 'posted'});

/** Stores a new post and updates the unread counts. */
export const receiveArrivedPost = (post: PostRecord, data: Omit<NewPostData, 'post'> = {}): AsyncAction =>
    handleNewPost({data: {...data, post}, broadcast: {channel_id: post.channel_id}});

export const lastPostActions = receiveArrivedPost;

/** Returns the actions for a "posted" message, which the caller dispatches. */
export const handleNewPostBatch =
    (message: Frame): Thunk<Promise<Consequences>> =>
    async (dispatch, getState, services) => {
        const result = handleNewPostEvent(readEvent(message));
        return typeof result === 'function' ? result(dispatch, getState, services) : result;
    };
