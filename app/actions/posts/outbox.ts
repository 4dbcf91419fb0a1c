import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {findUnsentPosts} from '@/store/cleanup/kept_posts';
import {getAllPosts} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';

/** A post with a temporary id, until the server gives it one. */
export type PendingPost = PostRecord & {pending_post_id: string};

/**
 * Posts that are being sent. The `pendingPostIds` of the store may still have those that were being sent when the app
 * was closed.
 */
export const outboxOf = perServices('outbox', () => {
    let lastTime = 0;
    return {
        /** Pending id to the post on the server, if that arrived in another way before the answer. */
        sending: new Map<string, PostRecord | undefined>(),
        /** The error of the last post that the network has lost, by the name of its queue. */
        losses: new Map<string, unknown>(),
        /** The current time, or the next free millisecond: pending ids contain it. */
        takeTime() {
            lastTime = Math.max(Date.now(), lastTime + 1);
            return lastTime;
        },
    };
});

/** The name of the queue in which the posts of a channel or thread are sent in order. */
export const getSendQueue = ({root_id, channel_id}: PostRecord): string => `posts in ${root_id || channel_id}`;

/**
 * Whether a post that has arrived is being sent by this device. If so, remembers the post, in case the server's answer
 * to the request is lost.
 */
export const matchSentPost =
    (post: PostRecord): Thunk<boolean> =>
    (_dispatch, _getState, services) => {
        const {sending} = outboxOf(services);
        const pendingId = post.pending_post_id ?? '';
        const isSending = sending.has(pendingId);
        if (isSending) {
            sending.set(pendingId, post);
        }
        return isSending;
    };

const describeContent = ({user_id, channel_id, root_id, message, file_ids}: PostRecord) =>
    JSON.stringify([user_id, channel_id, root_id, message, file_ids ?? []]);

/**
 * Finds the loaded posts that the store still has as unsent, because the server's answer was lost. Returns them with
 * their pending ids. Only events contain that id, so loaded posts are recognised by their content.
 */
export const findSentPosts =
    (loaded: Record<string, PostRecord> = {}): Thunk<PostRecord[]> =>
    (dispatch, getState, {client}) => {
        const stored = getAllPosts(getState());
        const candidates = new Set(Object.values(loaded).filter(({id}) => !stored.has(id)));
        return findUnsentPosts(stored).flatMap(own => {
            const earliest = client.getEarliestTime(own.create_at);
            const sent = [...candidates].find(
                post => post.create_at >= earliest && describeContent(post) === describeContent(own),
            );
            if (!sent) {
                return [];
            }
            candidates.delete(sent);
            const matched = {...sent, pending_post_id: own.id};
            dispatch(matchSentPost(matched));
            return matched;
        });
    };
