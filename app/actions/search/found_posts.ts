import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {getPostsAdditionalDataBatch} from '@/actions/posts/post_needs';
import {receivedPosts} from '@/actions/posts/post_records';
import type {PostListResponse} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';

const getMissingChannels =
    (channelIds: Set<string>): Thunk<Promise<unknown>> =>
    (dispatch, getState) => {
        const state = getState();
        const missing = [...channelIds].filter(id => !getAllChannels(state)[id] || !getMyChannelMember(state, id));
        return Promise.all(missing.map(id => dispatch(getChannelAndMyMember(id))));
    };

/** The records of found posts, once it is known who wrote them and where. They may lie in any channel. */
export const foundPostRecords =
    (found: PostListResponse): Thunk<Promise<Action[]>> =>
    async dispatch => {
        const posts = Object.values(found.posts);
        const [{data: needed}] = await Promise.all([
            dispatch(getPostsAdditionalDataBatch(posts)),
            dispatch(getMissingChannels(new Set(posts.map(post => post.channel_id)))),
        ]);
        return [...needed, receivedPosts(found)];
    };
