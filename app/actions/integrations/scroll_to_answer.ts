import {PostListLocations} from '@/model/posts/constants';
import {isPostEphemeral, isPostOwner} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';

/** How long after the response to a command its answer may arrive over the websocket, on a slow line. */
const MAX_DELAY_MS = 3000;

/** Channel id to the time until which an answer is expected there. */
const expectedOf = perServices('expected answers', () => new Map<string, number>());

/** Call this before a command that the user has typed is sent, and the returned function when the server has responded. */
export const expectAnswer =
    (channelId: string): Thunk<() => void> =>
    (_dispatch, _getState, services) => {
        const expected = expectedOf(services);
        expected.set(channelId, Number.POSITIVE_INFINITY);
        return () => {
            if (expected.has(channelId)) {
                expected.set(channelId, Date.now() + MAX_DELAY_MS);
            }
        };
    };

/**
 * Scrolls to a new post if it answers a command that the user has typed on this device: the user may have scrolled up, and
 * would not notice it. "/me" and others answer with a post of the user. After the press of a button in a message, the list
 * keeps its place, because the user is reading there.
 */
export const scrollToAnswer =
    (post: PostRecord): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const {channel_id, root_id} = post;
        const isAnswer = isPostEphemeral(post) || isPostOwner(getCurrentUserId(state), post);
        const expected = expectedOf(services);
        if (!isAnswer || Date.now() > (expected.get(channel_id) ?? 0)) {
            return;
        }
        expected.delete(channel_id);
        if (isPostSelected(state, root_id)) {
            services.events.emit('scroll-to-bottom', PostListLocations.THREAD);
        } else if (channel_id === getCurrentChannelId(state)) {
            services.events.emit('scroll-to-bottom', PostListLocations.CHANNEL);
        }
    };
