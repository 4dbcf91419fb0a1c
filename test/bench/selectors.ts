import type {Action} from '@/store/actions';
import {rootReducer} from '@/store/reducers';
import {makePreparePostIdsForPostList} from '@/store/selectors/posts/post_list';
import {getPostIdsInCurrentChannel} from '@/store/selectors/posts/posts';
import {getOrderedChannelIds} from '@/store/selectors/sidebar/sidebar';
import type {GlobalState} from '@/store/state';
import {median} from './main_thread';
import {buildTree, post} from './tree';

const POSTS = 50_000;
const RUNS = 101;

/** What a post in another channel costs in a store of 50,000: to take it in, or to read what a screen shows after it. */
async function afterPost(read?: (state: GlobalState) => unknown): Promise<number> {
    const {state: loaded, channels, authors} = buildTree(POSTS);
    const [elsewhere = ''] = channels.map(({id}) => id);
    let state = loaded;
    read?.(state);
    const times = Array.from({length: RUNS}, (_, run) => {
        const action: Action = {type: 'RECEIVED_NEW_POST', data: post(POSTS + run, elsewhere, authors)};
        const begin = performance.now();
        state = rootReducer(state, action);
        const received = performance.now();
        read?.(state);
        return read ? performance.now() - received : received - begin;
    });
    return median(times);
}

export const receivePost = () => afterPost();
export const readSidebar = () => afterPost(state => getOrderedChannelIds(state));

export function readChannel() {
    const prepare = makePreparePostIdsForPostList();
    return afterPost(state => prepare(state, getPostIdsInCurrentChannel(state) ?? []));
}
