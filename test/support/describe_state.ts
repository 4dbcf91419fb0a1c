/*
 * Reduces a store's state to plain objects in which users and channels appear by name, so that a
 * deep comparison shows readable differences. describeOverview is the common core, to which
 * describeOpen adds the posts of the current channel, and describeAll those of each channel in
 * postsInChannel. Posts get the same description wherever they appear, also as the roots of listed
 * threads. Lists of posts and threads keep their order, which is therefore compared, too.
 */
import {isChannelMuted} from '@/model/channels/channels';
import {getUnread} from '@/model/channels/unread_counts';
import {Posts} from '@/model/posts/constants';
import {findPosts, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getMyChannelsWithMembers} from '@/store/selectors/channels/channel_lists';
import {getChannel} from '@/store/selectors/channels/channels';
import {getBadgeCount} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId} from '@/store/selectors/current';
import {
    getPost,
    getPostIdsInChannel,
    getReactionsForPosts,
    makeGetPostIdsForThread,
} from '@/store/selectors/posts/posts';
import {getMyPreferences, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getCategoriesWithFilteredChannelIds} from '@/store/selectors/sidebar/categories';
import {getOrderedChannelIds} from '@/store/selectors/sidebar/legacy_sections';
import {getTeamMemberships, makeGetBadgeCountForTeamId} from '@/store/selectors/teams';
import {getThread, getThreadCountsInCurrentTeam, getThreadOrderInCurrentTeam} from '@/store/selectors/threads';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/* Describes the visible content of an app's state as texts, to compare two states. */

const getUsername = (state: GlobalState, userId: string) => getUser(state, userId)?.username;
/**
 * Curried, so that it can be passed to map. A channel that the state lacks gets an empty title.
 * Titles also become the object keys of unread counts and posts, so channels need distinct ones to
 * appear separately.
 */
const getTitle = (state: GlobalState) => (channelId: string) => getChannel(state, channelId)?.display_name ?? '';

/**
 * Gives one text or an empty list, so that describePost can spread it into its parts. Replies, and
 * roots whose thread has no replies, add nothing.
 */
function describeThread(state: GlobalState, post: PostRecord): string[] {
    const thread = isCollapsedThreadsEnabled(state) && !post.root_id ? getThread(state, post.id, true) : null;
    // The template joins the participants' names with commas and no spaces, as in "2 replies of
    // ada,ben". Their order counts in a comparison.
    return thread?.reply_count
        ? [`${thread.reply_count} replies of ${thread.participants?.map(({id}) => getUsername(state, id))}`]
        : [];
}

/**
 * An edited post "7!" by ada with one reaction becomes "ada: 7!, edited, ben :tada:". Reactions
 * are sorted because they come from an object, whose keys may have been added in another order in
 * the other state. Of an edit, only the fact counts, not its time.
 */
const describePost =
    (state: GlobalState) =>
    (post: PostRecord): string =>
        [
            `${getUsername(state, post.user_id)}: ${post.message}`,
            ...(post.edit_at ? ['edited'] : []),
            ...(post.is_pinned ? ['pinned'] : []),
            ...Object.values(getReactionsForPosts(state).get(post.id) ?? {})
                .map(({user_id, emoji_name}) => `${getUsername(state, user_id)} :${emoji_name}:`)
                .sort(),
            ...describeThread(state, post),
        ].join(', ');

/** Describes posts, without those that exist only on this device. */
const describePosts = (state: GlobalState, posts: PostRecord[]): string[] =>
    posts.filter(post => !isPostPendingOrFailed(post) && !isPostEphemeral(post)).map(describePost(state));

/** Returns the ids of the listed threads that the server lists, too: threads with replies that are not deleted. */
export const getListedThreads = (state: GlobalState): string[] =>
    getThreadOrderInCurrentTeam(state).filter(
        id => getPost(state, id)?.state !== Posts.POST_DELETED && getThread(state, id)?.reply_count,
    );

function describeThreads(state: GlobalState) {
    // Counts that are not loaded read as 0, just like those of a team without unread threads.
    const {total_unread_threads = 0, total_unread_mentions = 0} = getThreadCountsInCurrentTeam(state) ?? {};
    return {
        unread: total_unread_threads,
        mentions: total_unread_mentions,
        list: getListedThreads(state).map(id => {
            const {unread_replies, unread_mentions} = getThread(state, id) ?? {};
            // A list with one text, which the template below turns into a string, as in "ada: 7, 2
            // replies of ben,ada, unread: 1, mentions: 0".
            const root = findPosts(state.entities.posts.posts, [id]).map(describePost(state));
            return `${root}, unread: ${unread_replies}, mentions: ${unread_mentions}`;
        }),
    };
}

/** Describes the sidebar, the unread counts, the threads and the preferences. */
export const describeOverview = (state: GlobalState) => ({
    sidebar: getOrderedChannelIds(state).map(({name, items}) => [name, ...items.map(getTitle(state))]),
    categories: getCategoriesWithFilteredChannelIds(state).map(({display_name, channel_ids}) => [
        display_name,
        ...channel_ids.map(getTitle(state)),
    ]),
    unread: Object.fromEntries(
        getMyChannelsWithMembers(state).map(({channel, member}) => [
            getTitle(state)(channel.id),
            {...getUnread(channel, member, isCollapsedThreadsEnabled(state)), isMuted: isChannelMuted(member)},
        ]),
    ),
    badges: [
        getBadgeCount(state),
        ...Object.keys(getTeamMemberships(state)).map(id => makeGetBadgeCountForTeamId()(state, id)),
    ],
    threads: isCollapsedThreadsEnabled(state) && describeThreads(state),
    preferences: getMyPreferences(state),
});

/**
 * A channel without a list of loaded posts gives an empty list instead of failing.
 */
const describeChannel = (state: GlobalState, channelId: string): string[] =>
    describePosts(state, findPosts(state.entities.posts.posts, getPostIdsInChannel(state, channelId) ?? []));

const describeOpenThread = (state: GlobalState): string[] => {
    // Makes a selector for this call alone, so the two states of a comparison don't share one.
    const ids = makeGetPostIdsForThread()(state, state.entities.posts.selectedPostId);
    return describePosts(state, findPosts(state.entities.posts.posts, ids));
};

/** Describes the overview, the open channel and the open thread. */
export const describeOpen = (state: GlobalState) => ({
    ...describeOverview(state),
    channel: describeChannel(state, getCurrentChannelId(state)),
    openThread: describeOpenThread(state),
});

/** Describes the overview, all channels that were opened, and the open thread. */
export const describeAll = (state: GlobalState) => ({
    ...describeOverview(state),
    posts: Object.fromEntries(
        Object.keys(state.entities.posts.postsInChannel).map(id => [getTitle(state)(id), describeChannel(state, id)]),
    ),
    openThread: describeOpenThread(state),
});
