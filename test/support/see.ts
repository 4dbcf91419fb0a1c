/*
 * Translates the state of the app into names, texts and counts, so that tests can compare what
 * users see without knowing ids. Posts pass through `list`, which drops what doesn't count and
 * turns the rest into one line each with `describe`. `seeOverview` covers everything outside the
 * posts, and `seeHere` and `seeAll` add posts to it, for the open channel or for each channel with
 * a list in the store. The functions only read the state that they are given, and dispatch
 * nothing.
 */
import {isChannelMuted, unreadOf} from '@/model/channels/channels';
import {Posts} from '@/model/posts/constants';
import {findPosts, isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getMyChannelsWithMembers} from '@/store/selectors/channels/channel_lists';
import {getChannel} from '@/store/selectors/channels/channels';
import {getBadgeCount} from '@/store/selectors/channels/unreads';
import {getCurrentChannelId} from '@/store/selectors/current';
import {
    getPost,
    getPostIdsInChannel,
    getReactionsForPosts,
    makeGetPostIdsForThread,
} from '@/store/selectors/posts/posts';
import {getMyPreferences, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getCategoriesWithFilteredChannelIds} from '@/store/selectors/sidebar/categories';
import {getOrderedChannelIds} from '@/store/selectors/sidebar/sidebar';
import {getTeamMemberships, makeGetBadgeCountForTeamId} from '@/store/selectors/teams';
import {getThread, getThreadCountsInCurrentTeam, getThreadOrderInCurrentTeam} from '@/store/selectors/threads';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

/* What a user can see of the chat, in words. */

const nameOf = (state: GlobalState, userId: string) => getUser(state, userId)?.username;
/**
 * Takes the state first, so that the result can be passed to `map`. An unknown channel gives an
 * empty title instead of an error.
 */
const titleOf = (state: GlobalState) => (channelId: string) => getChannel(state, channelId)?.display_name ?? '';

/**
 * Returns a list of one text or none, so that `describe` can spread it without a gap. Replies
 * themselves get no such text, nor do posts while collapsed threads are off. The names are joined
 * by commas alone, as in "2 replies of ada,ben".
 */
function describeThread(state: GlobalState, post: PostRecord): string[] {
    const thread = isCollapsedThreadsEnabled(state) && !post.root_id ? getThread(state, post.id, true) : null;
    return thread?.reply_count
        ? [`${thread.reply_count} replies of ${thread.participants?.map(({id}) => nameOf(state, id))}`]
        : [];
}

/**
 * Builds a line such as "ada: Hello, edited, ben :tada:". The reactions are sorted, so two apps
 * that received them in a different order still give the same line.
 */
const describe =
    (state: GlobalState) =>
    (post: PostRecord): string =>
        [
            `${nameOf(state, post.user_id)}: ${post.message}`,
            ...(post.edit_at ? ['edited'] : []),
            ...(post.is_pinned ? ['pinned'] : []),
            ...Object.values(getReactionsForPosts(state).get(post.id) ?? {})
                .map(({user_id, emoji_name}) => `${nameOf(state, user_id)} :${emoji_name}:`)
                .sort(),
            ...describeThread(state, post),
        ].join(', ');

/** Neither what was not sent yet, nor the traces of what was deleted. */
const list = (state: GlobalState, posts: PostRecord[]): string[] =>
    posts.filter(post => !isPostPendingOrFailed(post) && !isPostEphemeral(post)).map(describe(state));

/** Followed messages that nobody has answered, or whose thread was deleted, are on no list of the server's. */
export const getListedThreads = (state: GlobalState): string[] =>
    getThreadOrderInCurrentTeam(state).filter(
        id => getPost(state, id)?.state !== Posts.POST_DELETED && getThread(state, id)?.reply_count,
    );

/**
 * Used only while collapsed threads are on. Otherwise `threads` in the overview is false.
 */
function seeThreads(state: GlobalState) {
    // Counts that are not there yet are shown as zero, the same as having nothing unread.
    const {total_unread_threads = 0, total_unread_mentions = 0} = getThreadCountsInCurrentTeam(state) ?? {};
    return {
        unread: total_unread_threads,
        mentions: total_unread_mentions,
        list: getListedThreads(state).map(id => {
            // `getListedThreads` has already dropped threads without replies, so the empty object
            // mainly satisfies the types.
            const {unread_replies, unread_mentions} = getThread(state, id) ?? {};
            // A list made from a single id. In the template below it turns into its text without
            // brackets.
            const root = findPosts(state.entities.posts.posts, [id]).map(describe(state));
            return `${root}, unread: ${unread_replies}, mentions: ${unread_mentions}`;
        }),
    };
}

/** Everything around the channel: where there is something new, and in which order. */
export const seeOverview = (state: GlobalState) => ({
    sidebar: getOrderedChannelIds(state).map(({name, items}) => [name, ...items.map(titleOf(state))]),
    categories: getCategoriesWithFilteredChannelIds(state).map(({display_name, channel_ids}) => [
        display_name,
        ...channel_ids.map(titleOf(state)),
    ]),
    unread: Object.fromEntries(
        getMyChannelsWithMembers(state).map(({channel, member}) => [
            titleOf(state)(channel.id),
            {...unreadOf(channel, member, isCollapsedThreadsEnabled(state)), isMuted: isChannelMuted(member)},
        ]),
    ),
    badges: [
        getBadgeCount(state),
        ...Object.keys(getTeamMemberships(state)).map(id => makeGetBadgeCountForTeamId()(state, id)),
    ],
    threads: isCollapsedThreadsEnabled(state) && seeThreads(state),
    preferences: getMyPreferences(state),
});

/**
 * A channel without a list of posts in the store gives an empty list, so `seeHere` also works
 * before the open channel has loaded.
 */
const seePosts = (state: GlobalState, channelId: string): string[] =>
    list(state, findPosts(state.entities.posts.posts, getPostIdsInChannel(state, channelId) ?? []));

const seeThread = (state: GlobalState): string[] => {
    // Makes a new selector for each call, so it holds nothing from the state of another app or an
    // earlier moment.
    const ids = makeGetPostIdsForThread()(state, state.entities.posts.selectedPostId);
    return list(state, findPosts(state.entities.posts.posts, ids));
};

/** With the posts on the screen: those of the open channel and of the open thread. */
export const seeHere = (state: GlobalState) => ({
    ...seeOverview(state),
    channel: seePosts(state, getCurrentChannelId(state)),
    openThread: seeThread(state),
});

/** With the posts of each channel that was opened, and of the open thread. */
export const seeAll = (state: GlobalState) => ({
    ...seeOverview(state),
    posts: Object.fromEntries(
        Object.keys(state.entities.posts.postsInChannel).map(id => [titleOf(state)(id), seePosts(state, id)]),
    ),
    openThread: seeThread(state),
});
