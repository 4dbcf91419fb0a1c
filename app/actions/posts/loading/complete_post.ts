import {runInQueue} from '@/actions/run_in_queue';
import type {AsyncAction} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import type {AppDispatch, Thunk} from '@/store/store';
import {debounce} from '@/utils/debounce';
import {memoize} from '@/utils/memoize';
import {loadPosts} from './load_posts';
import {wholeThread} from './post_requests';

/** Posts that arrive in a burst are stored one channel after the other, within a few milliseconds. */
const BURST_MS = 20;

/**
 * Keeps new posts and the ids of missing threads, which the next load takes all at once. On a slow network, a load for each
 * burst would request the same profiles again and again, and delay what the user sends.
 */
function createQueue() {
    let posts: PostRecord[] = [];
    let rootIds = new Set<string>();
    const loadWaiting: AsyncAction<unknown> = async dispatch => {
        if (!posts.length) {
            return {data: []};
        }
        const missing = [...rootIds];
        const options = {relatedTo: posts, batch: 'BATCH_COMPLETE_POSTS', canWait: true};
        posts = [];
        rootIds = new Set();
        return dispatch(loadPosts(() => missing.map(id => wholeThread(id)), options));
    };
    const load = debounce((dispatch: AppDispatch) => dispatch(runInQueue('posts to complete', loadWaiting)), BURST_MS);
    return {
        add(post: PostRecord, lacksRoot: boolean) {
            posts.push(post);
            if (lacksRoot) {
                rootIds.add(post.root_id);
            }
        },
        load,
    };
}

/** The queue of the signed-in user. What still waits at a sign-out must not be loaded for the next user. */
const queueOf = perServices('posts to complete', () => memoize(createQueue, 1));

/**
 * Loads what is missing to show new posts: profiles, statuses, custom emoji, and the thread of a reply. Posts that
 * arrive in a burst, or during a load, share the next one.
 */
export const completePosts =
    (...posts: PostRecord[]): Thunk =>
    (dispatch, getState, services) => {
        const queue = queueOf(services)(getCurrentUserId(getState()));
        for (const post of posts) {
            // Checked here and not when the load begins: by then, an older answer without the post may have stored the
            // root.
            queue.add(post, post.root_id !== '' && !getPost(getState(), post.root_id));
        }
        queue.load(dispatch);
    };
