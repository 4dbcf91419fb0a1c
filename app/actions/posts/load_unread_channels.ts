/*
 * Loads posts ahead of time for the unread channels other than the current one, with one request
 * for each channel, all at once. The answers are gathered, completed with the further data that
 * their posts need, and stored in a single update. Channels that were loaded in another way
 * meanwhile keep what they have.
 */
import {callServer} from '@/actions/server_call';
import {isArchivedChannel, isUnreadChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentChannelId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {missedIn, wasLoadedBetween} from './load_channel_posts';
import {getPostsAdditionalDataBatch} from './post_needs';
import {receivedPosts} from './post_records';

/** Has the posts of unread channels at hand before the user opens them. */
export const loadUnreadChannelPosts =
    (channels: ChannelRecord[], members: ChannelMemberRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState, {client}) => {
        // The channel that is about to open goes first, and by itself.
        await new Promise(resolve => setTimeout(resolve));
        // Read after the wait, so that a channel opened in that time already counts as the current
        // one. The same snapshot later serves to tell which channels were loaded meanwhile.
        const state = getState();
        const collapsedThreads = isCollapsedThreadsEnabled(state);
        const memberships = Object.fromEntries(members.map(member => [member.channel_id, member]));
        const unread = channels.filter(
            channel =>
                channel.id !== getCurrentChannelId(state) &&
                !isArchivedChannel(channel) &&
                isUnreadChannel(memberships, channel, collapsedThreads),
        );
        // What happens while the answers are on their way is asked for again the next time.
        const begun = client.now();
        // Gives a list of one entry, or an empty one if the request failed or brought no posts, so
        // that flattening leaves only channels with something to store. The others keep their old
        // fetch time, and the next call asks from there again.
        const load = async (channelId: string) => {
            const page = missedIn(state, channelId);
            const {data: list} = await dispatch(callServer(() => page.ask(client, collapsedThreads), {report: false}));
            return list?.order.length ? [{channelId, page, list}] : [];
        };
        const loaded = (await Promise.all(unread.map(byId).map(load))).flat();
        if (!loaded.length) {
            return;
        }
        // One time serves all channels. It goes back to before the first request, so a post
        // written while the answers travelled falls into the next range, even if it is then
        // fetched twice.
        const time = client.getEarliestTime(begun);
        const posts = loaded.flatMap(({list}) => Object.values(list.posts));
        const {data: needed} = await dispatch(getPostsAdditionalDataBatch(posts));
        // Filtered only after the last wait, since a channel may also be opened while the
        // additional data is loading.
        const placed = loaded
            // A channel that was opened meanwhile knows better.
            .filter(({channelId}) => !wasLoadedBetween(state, getState(), channelId))
            .flatMap(({channelId, page, list}): Action[] => [
                receivedPosts(list),
                page.place(list, getState()),
                {type: 'RECEIVED_POSTS_FOR_CHANNEL_AT_TIME', channelId, time},
            ]);
        dispatch(batchActions([...placed, ...needed]));
    };
