/*
 * Collects the store actions for the users whom a set of posts needs, without dispatching them, so
 * that callers can batch them with the posts. Emoji take a separate way: their thunk is dispatched
 * here and not awaited.
 */
import {getEmojisInPosts} from '@/actions/emojis/custom_emojis';
import {callServer} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getNeededPostData} from '@/store/selectors/posts/post_needs';
import type {Thunk} from '@/store/store';

/** Fetches who wrote the posts and who is mentioned in them, as far as the store lacks it. Posts show without it too. */
export const getPostsAdditionalDataBatch =
    (posts: PostRecord[] = []): Thunk<Promise<{data: Action[]}>> =>
    async (dispatch, getState) => {
        if (!posts.length) {
            return {data: []};
        }
        dispatch(getEmojisInPosts(posts));
        const {userIds, usernames, statuses} = getNeededPostData(getState(), posts);
        // Lists with nothing to fetch stand in as empty arrays, which keeps the three results in
        // their positions.
        const {data} = await dispatch(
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
        // If the call fails, these defaults give no actions instead of an error.
        const [authors = [], mentioned = [], found = []] = data ?? [];
        // Leaves the user's own profile out of the list for the store.
        const users = [...authors, ...mentioned].filter(({id}) => id !== getCurrentUserId(getState()));
        const actions: Action[] = [];
        if (users.length) {
            actions.push({type: 'RECEIVED_PROFILES_LIST', data: users});
        }
        if (found.length) {
            actions.push({type: 'RECEIVED_STATUSES', data: found});
        }
        return {data: actions};
    };
