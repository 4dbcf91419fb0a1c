import type {DraftTarget} from '@/model/drafts';
import {PostListLocations} from '@/model/posts/constants';
import {isPostEphemeral, isPostOwner} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';

/** How long after the response to a command its answer may arrive over the websocket, on a slow line. */
const MAX_DELAY_MS = 3000;

/** The ids of the channels and threads in which a command was sent, with the time until which its answer is expected. */
const expectedOf = perServices('expected answers to commands', () => new Map<string, number>());

/** Call this before a command is sent, and the returned function when the server has responded. */
export const expectAnswer =
    ({channelId, rootId}: DraftTarget): Thunk<() => void> =>
    (_dispatch, _getState, services) => {
        const expected = expectedOf(services);
        const id = rootId || channelId;
        expected.set(id, Number.POSITIVE_INFINITY);
        return () => {
            if (expected.has(id)) {
                expected.set(id, Date.now() + MAX_DELAY_MS);
            }
        };
    };

/**
 * Scrolls to a new post if it answers a command that the user has sent from this device: the user may have scrolled up,
 * and would not notice it. "/me" and others answer with a post of the user.
 */
export const scrollToAnswer =
    (post: PostRecord): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const {channel_id, root_id} = post;
        const isAnswer = isPostEphemeral(post) || isPostOwner(getCurrentUserId(state), post);
        const expected = expectedOf(services);
        const id = root_id || channel_id;
        if (!isAnswer || Date.now() > (expected.get(id) ?? 0)) {
            return;
        }
        expected.delete(id);
        if (root_id ? isPostSelected(state, root_id) : channel_id === getCurrentChannelId(state)) {
            services.events.emit('scroll-to-bottom', root_id ? PostListLocations.THREAD : PostListLocations.CHANNEL);
        }
    };
