import {scrollToAnswer} from '@/actions/integrations/scroll_to_answer';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import {getCurrentChannelId} from '@/store/selectors/current';
import {isPostSelected} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {generateId} from '@/utils/generate_id';
import {receivedNewPost} from './action_creators';

type Content = Pick<PostRecord, 'message' | 'channel_id' | 'root_id' | 'user_id' | 'type' | 'props'>;

/**
 * Shows a post on this device only. It answers something that the user did, so a reply is also listed in the channel,
 * unless its thread is open.
 */
const show =
    (content: Content): Thunk =>
    (dispatch, getState) => {
        const now = Date.now();
        const post = {id: generateId(), create_at: now, update_at: now, edit_at: 0, delete_at: 0, ...content};
        const isInThread = isPostSelected(getState(), content.root_id);
        dispatch(receivedNewPost(post, isInThread && isCollapsedThreadsEnabled(getState())));
        dispatch(scrollToAnswer(post));
    };

/** Shows a message on this device only, by default in the current channel. Nothing is sent to the server. */
export const sendEphemeralPost =
    (message: string, channelId = '', root_id = '', user_id = '0'): Thunk<Promise<Record<never, never>>> =>
    async (dispatch, getState) => {
        const channel_id = channelId || getCurrentChannelId(getState());
        dispatch(show({message, channel_id, root_id, user_id, type: Posts.POST_TYPES.EPHEMERAL, props: {}}));
        return {};
    };

/** Shows on this device only that a user, the first one given, has added another one to the channel. */
export const sendAddToChannelEphemeralPost =
    (
        {id: user_id, username}: Pick<UserRecord, 'id' | 'username'>,
        addedUsername: string,
        {message, channel_id, root_id = ''}: Pick<PostRecord, 'message' | 'channel_id'> & {root_id?: string},
    ): Thunk<Promise<void>> =>
    async dispatch => {
        const type = Posts.POST_TYPES.EPHEMERAL_ADD_TO_CHANNEL;
        dispatch(show({message, channel_id, root_id, user_id, type, props: {username, addedUsername}}));
    };
