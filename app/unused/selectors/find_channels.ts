import type {ChannelRecord} from '@/model/channels/types';
import {findPost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getChannelsNameMapInTeam} from '@/store/selectors/channels/channel_lists';
import {getAllChannels, getChannel} from '@/store/selectors/channels/channels';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getAllPosts} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

export const getChannelsNameMapInCurrentTeam = (state: GlobalState): ById<ChannelRecord> =>
    getChannelsNameMapInTeam(state, getCurrentTeamId(state));

/** Creates a selector for one channel by `{id}`. */
export const makeGetChannel =
    () =>
    (state: GlobalState, {id}: {id: string}) =>
        getChannel(state, id);

/**
 * Creates a selector for the channels with the given ids. Unknown ids give `undefined`. Unlike `makeGetChannel`, it
 * doesn't name direct and group channels after their members.
 */
export const makeGetChannelsForIds = () =>
    createIdsSelector(
        [getAllChannels, (_state: GlobalState, ids?: string[]) => ids],
        (stored, ids = []): Array<ChannelRecord | undefined> => ids.map(id => stored[id]),
    );

/**
 * Creates a selector that keeps the ids of posts for which the predicate is true. Drops posts that are not stored, or
 * whose channel is not.
 */
export function filterPostIds(predicate: (channel: ChannelRecord, post: PostRecord) => boolean) {
    if (typeof predicate !== 'function') {
        throw new TypeError(`${predicate} is not a function`);
    }
    return createIdsSelector(
        [getAllPosts, getAllChannels, (_state: GlobalState, postIds: string[]) => postIds],
        (posts, stored, postIds) =>
            postIds.filter(id => {
                const post = findPost(posts, id);
                const channel = stored[post?.channel_id ?? ''];
                return post !== undefined && channel !== undefined && predicate(channel, post);
            }),
    );
}
