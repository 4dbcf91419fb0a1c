import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {receivedPosts} from '@/actions/posts/action_creators';
import {getPostsAdditionalDataBatch} from '@/actions/posts/loading/related_data';
import {getProfilesInChannel} from '@/actions/users/profiles';
import {isConversation} from '@/model/channels/channels';
import type {PostListResponse, PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';

/**
 * Loads the channels of posts, unless they are stored. Also loads the members of direct and group channels, because
 * these channels are shown under their members' names.
 */
export const getMissingChannelsFromPosts =
    (posts: Record<string, PostRecord>): Thunk<Promise<unknown>> =>
    (dispatch, getState) => {
        const load = async (id: string) => {
            if (!getAllChannels(getState())[id] || !getMyChannelMember(getState(), id)) {
                await dispatch(getChannelAndMyMember(id));
            }
            const channel = getAllChannels(getState())[id];
            if (channel && isConversation(channel) && !getUserIdsInChannels(getState())[id]?.size) {
                await dispatch(getProfilesInChannel(id, 0));
            }
        };
        const channelIds = new Set(Object.values(posts).map(post => post.channel_id));
        return Promise.all(Array.from(channelIds, load));
    };

/**
 * Loads what is needed to show found posts. Stores their channels, and resolves to the actions that store the posts and
 * the other related data.
 */
export const getFoundPostActions =
    (found: PostListResponse): Thunk<Promise<Action[]>> =>
    async dispatch => {
        const [{data: related}] = await Promise.all([
            dispatch(getPostsAdditionalDataBatch(Object.values(found.posts))),
            dispatch(getMissingChannelsFromPosts(found.posts)),
        ]);
        return [...related, receivedPosts(found)];
    };
