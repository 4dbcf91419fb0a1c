import {type EventActions, type NewPostData, parseEvent} from '@/actions/live/events/event_types';
import {handleEvent} from '@/actions/live/events/handle_event';
import {handleNewPostEvent} from '@/actions/live/events/post_events';
import type {AsyncAction} from '@/actions/server_call';
import type {ServerMessage} from '@/client/server_message';
import type {PostRecord} from '@/model/posts/types';
import type {Thunk} from '@/store/store';

/**
 * Handles a message with a new post as if it had arrived as an event: stores the post and updates the unread counts.
 * Reports the channel as viewed if the user is reading it.
 */
export const handleNewPost = (message: ServerMessage): AsyncAction => handleEvent({...message, event: 'posted'});

/** Like `handleNewPost`, for a post without a message. */
export const receiveArrivedPost = (post: PostRecord, data: Omit<NewPostData, 'post'> = {}): AsyncAction =>
    handleNewPost({data: {...data, post}, broadcast: {channel_id: post.channel_id}});

/** Another name of `receiveArrivedPost`. */
export const lastPostActions = receiveArrivedPost;

/**
 * Returns the actions of `handleNewPost`, which the caller has to dispatch. The view of the channel is reported to the
 * server already.
 */
export const handleNewPostBatch =
    (message: ServerMessage): Thunk<Promise<EventActions>> =>
    async (dispatch, getState, services) => {
        const result = handleNewPostEvent(parseEvent(message));
        return typeof result === 'function' ? result(dispatch, getState, services) : result;
    };
