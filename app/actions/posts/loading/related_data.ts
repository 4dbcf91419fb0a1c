import {getEmojisInPosts} from '@/actions/emojis/custom_emojis';
import {loadForEvent} from '@/actions/live/resync_state';
import {callServer} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getNeededPostData} from '@/store/selectors/posts/related_data';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';

/**
 * Requests the missing profiles and statuses of authors and mentioned users. The caller stores them together with the
 * posts. Missing custom emoji are stored as they arrive, and after a failure, the authors.
 */
export const getPostsAdditionalDataBatch =
    (posts: PostRecord[] = []): Thunk<Promise<{data: Action[]}>> =>
    async (dispatch, getState) => {
        if (!posts.length) {
            return {data: []};
        }
        dispatch(getEmojisInPosts(posts));
        const {userIds, usernames, statuses} = getNeededPostData(getState(), posts);
        const {data, error} = await dispatch(
            callServer(
                client =>
                    Promise.all([
                        userIds.length ? client.getProfilesByIds(userIds) : [],
                        usernames.length ? client.getProfilesByUsernames(usernames) : [],
                        statuses.length ? client.getStatusesByIds(statuses) : [],
                    ]),
                {report: false},
            ),
        );
        if (error) {
            // Not awaited, because the posts wait for the result.
            dispatch(loadForEvent(getMissingProfilesByIds(userIds)));
        }
        const [authors = [], mentioned = [], found = []] = data ?? [];
        const users = [...authors, ...mentioned].filter(({id}) => id !== getCurrentUserId(getState()));
        const actions: Action[] = [];
        if (users.length) {
            actions.push({type: 'RECEIVED_PROFILES_LIST', data: users});
        }
        // A status that has arrived meanwhile is newer: after a reconnect, the user's own is online by now.
        const missing = found.filter(({user_id}) => !getStatusForUserId(getState(), user_id));
        if (missing.length) {
            actions.push({type: 'RECEIVED_STATUSES', data: missing});
        }
        return {data: actions};
    };
