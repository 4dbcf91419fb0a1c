import type {Action} from '@/store/actions';
import {rootReducer} from '@/store/reducers';
import {makePreparePostIdsForPostList} from '@/store/selectors/posts/post_list';
import {getPostIdsInCurrentChannel} from '@/store/selectors/posts/posts';
import {getOrderedChannelIds} from '@/store/selectors/sidebar/legacy_sections';
import type {GlobalState} from '@/store/state';
import {median} from './main_thread';
import {createState, post} from './tree';

const POST_COUNT = 50_000;
const RUN_COUNT = 101;

/** Measures adding a post of another channel to a store with 50,000 posts, or a selector that runs afterwards. */
async function measureNewPost(read?: (state: GlobalState) => unknown): Promise<number> {
    const {state: loaded, channels, authors} = createState(POST_COUNT);
    const [elsewhere = ''] = channels.map(({id}) => id);
    let state = loaded;
    read?.(state);
    const times = Array.from({length: RUN_COUNT}, (_, run) => {
        const action: Action = {type: 'RECEIVED_NEW_POST', data: post(POST_COUNT + run, elsewhere, authors)};
        const begin = performance.now();
        state = rootReducer(state, action);
        const received = performance.now();
        read?.(state);
        return read ? performance.now() - received : received - begin;
    });
    return median(times);
}

/** Measures the milliseconds for adding a post to a store with 50,000 posts. */
export const receivePost = () => measureNewPost();
/** Measures the milliseconds for selecting the sidebar's channels after a new post. */
export const readSidebar = () => measureNewPost(state => getOrderedChannelIds(state));

/** Measures the milliseconds for selecting the open channel's rows after a new post in another channel. */
export function readChannel() {
    const prepare = makePreparePostIdsForPostList();
    return measureNewPost(state => prepare(state, getPostIdsInCurrentChannel(state) ?? []));
}
