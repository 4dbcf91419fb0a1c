import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {batchActions} from '@/store/actions';
import {getPost} from '@/store/selectors/posts/posts';
import type {AppDispatch, Thunk} from '@/store/store';
import {gather} from '@/utils/gather';
import {getPostsAdditionalDataBatch} from './post_needs';
import {askFor, pageRecords, wholeThread} from './post_pages';

const completeAll =
    (posts: PostRecord[], rootIds: Set<string>): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const asked = getState();
        const threads = await Promise.all(
            Array.from(rootIds, async rootId => {
                const page = wholeThread(rootId);
                const {data} = await dispatch(askFor(page));
                return data ? dispatch(pageRecords(page, data, asked)) : [];
            }),
        );
        const {data: needed} = await dispatch(getPostsAdditionalDataBatch(posts));
        const records = [...threads.flat(), ...needed];
        if (records.length) {
            dispatch(batchActions(records, 'BATCH_COMPLETE_POSTS', true));
        }
    };

const arrivalsOf = perServices(() => {
    let posts: PostRecord[] = [];
    let rootIds = new Set<string>();
    const complete = gather((dispatch: AppDispatch) => {
        dispatch(completeAll(posts, rootIds));
        posts = [];
        rootIds = new Set();
    });
    return {
        add(post: PostRecord, lacksRoot: boolean) {
            posts.push(post);
            if (lacksRoot) {
                rootIds.add(post.root_id);
            }
        },
        complete,
    };
});

/**
 * Fetches what it takes to show posts that have just come, such as who wrote them and the threads that they answer: once for
 * all that come together. They show without it, too.
 */
export const completePosts =
    (...posts: PostRecord[]): Thunk =>
    (dispatch, getState, services) => {
        const arrivals = arrivalsOf(services);
        for (const post of posts) {
            // Should the thread come before it is asked for here, that answer may be older than the post.
            arrivals.add(post, post.root_id !== '' && !getPost(getState(), post.root_id));
        }
        arrivals.complete(dispatch);
    };
