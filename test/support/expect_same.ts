import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import {type Action, batchActions} from '@/store/actions';
import {Posts} from '@/store/constants/posts';
import {ViewTypes} from '@/store/constants/view';
import {initialState} from '@/store/initial_state';
import {rootReducer} from '@/store/reducers';
import {getCategoriesWithFilteredChannelIds} from '@/store/selectors/categories';
import {getMyChannelsWithMembers} from '@/store/selectors/channel_lists';
import {getChannel} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getPost, getPostIdsInChannel, makeGetPostsForThread} from '@/store/selectors/posts';
import {getMyPreferences, isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import {getOrderedChannelIds} from '@/store/selectors/sidebar';
import {makeGetBadgeCountForTeamId} from '@/store/selectors/teams';
import {getThread, getThreadCountsInCurrentTeam, getThreadOrderInCurrentTeam} from '@/store/selectors/threads';
import {getBadgeCount} from '@/store/selectors/unreads';
import {getUser} from '@/store/selectors/users';
import type {PostRecord} from '@/store/types/posts';
import type {GlobalState} from '@/store/types/state';
import {isChannelMuted, unreadOf} from '@/utils/channels';
import {findPosts, isPostEphemeral, isPostPendingOrFailed, oldestTime} from '@/utils/posts';
import type {Chat} from '../../server/chat/chat';
import {getCategories} from '../../server/chat/rules/categories';
import {listPosts} from '../../server/chat/rules/post_lists';
import {countTeamUnread} from '../../server/chat/rules/reading';
import {liveReplies} from '../../server/chat/rules/replies';
import {listThreads} from '../../server/chat/rules/threads';
import {asSeenBy, getUser as getUserOnServer} from '../../server/chat/rules/users';

type Store = {getState: () => GlobalState};

const isShown = (post: PostRecord) => !isPostPendingOrFailed(post) && !isPostEphemeral(post);

/** What the user can see of the chat, in words. */
function look(state: GlobalState) {
    const collapsed = isCollapsedThreadsEnabled(state);
    const {posts, reactions, postsInChannel, selectedPostId} = state.entities.posts;
    const {total_unread_threads = 0, total_unread_mentions = 0} = getThreadCountsInCurrentTeam(state) ?? {};
    const nameOf = (id: string) => getUser(state, id)?.username;
    const titleOf = (id: string) => getChannel(state, id)?.display_name;

    const describe = (post: PostRecord) => {
        const thread = post.root_id ? undefined : getThread(state, post.id, true);
        return [
            `${nameOf(post.user_id)}: ${post.message}`,
            ...(post.edit_at ? ['edited'] : []),
            ...(post.is_pinned ? ['pinned'] : []),
            ...Object.values(reactions.get(post.id) ?? {})
                .map(({user_id, emoji_name}) => `${nameOf(user_id)} :${emoji_name}:`)
                .sort(),
            ...(collapsed && thread?.reply_count
                ? [`${thread.reply_count} replies of ${thread.participants?.map(({id}) => nameOf(id))}`]
                : []),
        ].join(', ');
    };
    const list = (shown: PostRecord[]) => shown.filter(isShown).map(describe);

    return {
        sidebar: getOrderedChannelIds(state).map(({name, items}) => [name, ...items.map(titleOf)]),
        categories: getCategoriesWithFilteredChannelIds(state).map(({display_name, channel_ids}) => [
            display_name,
            ...channel_ids.map(titleOf),
        ]),
        channels: Object.fromEntries(
            getMyChannelsWithMembers(state).map(({channel, member}) => [
                titleOf(channel.id),
                {...unreadOf(channel, member, collapsed), isMuted: isChannelMuted(member)},
            ]),
        ),
        badges: [
            getBadgeCount(state),
            ...Object.keys(state.entities.teams.myMembers).map(id => makeGetBadgeCountForTeamId()(state, id)),
        ],
        preferences: getMyPreferences(state),
        posts: Object.fromEntries(
            Object.keys(postsInChannel).map(id => [
                titleOf(id),
                list(findPosts(posts, getPostIdsInChannel(state, id) ?? [])),
            ]),
        ),
        openThread: list(makeGetPostsForThread()(state, {rootId: selectedPostId})),
        threads: collapsed && {
            unread: total_unread_threads,
            mentions: total_unread_mentions,
            list: getThreadOrderInCurrentTeam(state)
                .filter(id => getPost(state, id)?.state !== Posts.POST_DELETED)
                .map(id => {
                    const {unread_replies, unread_mentions} = getThread(state, id) ?? {};
                    const root = findPosts(posts, [id]).map(describe);
                    return `${root}, unread: ${unread_replies}, mentions: ${unread_mentions}`;
                }),
        },
    };
}

/** The tree of a device where the user has just loaded everything from the server, to be where the given one is. */
function loadAnew(chat: Chat, state: GlobalState): GlobalState {
    const {db} = chat;
    const user = getUserOnServer(chat, getCurrentUserId(state));
    const teamId = getCurrentTeamId(state);
    const {posts, postsInChannel, selectedPostId} = state.entities.posts;

    const mine = [...db.channels.values()].flatMap(channel => {
        const member = db.channelMembers.get(channel.id)?.get(user.id);
        return member && [teamId, ''].includes(channel.team_id) ? [{channel, member}] : [];
    });
    const teamMembers = [...db.teamMembers.values()].flatMap(members => members.get(user.id) ?? []);
    const categories = getCategories(chat, user.id, teamId);
    const threading = {
        skipFetchThreads: false,
        collapsedThreads: isCollapsedThreadsEnabled(state),
        collapsedThreadsExtended: false,
    };

    const loaded = Object.keys(postsInChannel).flatMap((channelId): Action[] => {
        const since = oldestTime(posts, getPostIdsInChannel(state, channelId) ?? []);
        const shown = (db.channelPosts.get(channelId) ?? []).filter(
            post => post.create_at >= since && !post.delete_at && !(threading.collapsedThreads && post.root_id),
        );
        const data = listPosts(chat, user, shown.toReversed(), threading);
        return [
            {type: 'RECEIVED_POSTS', data},
            {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent: true},
        ];
    });
    const root = db.posts.get(selectedPostId);
    if (root) {
        const thread = root.delete_at ? [] : [root, ...liveReplies(chat, root.id)];
        const data = listPosts(chat, user, thread, threading);
        loaded.push({type: 'RECEIVED_POSTS', data}, {type: 'RECEIVED_POSTS_IN_THREAD', data, rootId: root.id});
    }

    // Longer lists come by the page.
    const size = Math.max(getThreadOrderInCurrentTeam(state).length, ViewTypes.CRT_CHUNK_SIZE);
    const query = {before: '', after: '', size, since: 0, unread: false, deleted: false, extended: true};
    const threads = listThreads(chat, user, teamId, query);
    const answers: Action[] = [
        {type: 'CLIENT_CONFIG_RECEIVED', data: db.config},
        {type: 'RECEIVED_PROFILES_LIST', data: [...db.users.values()].map(asSeenBy(chat, user))},
        {type: 'RECEIVED_ME', data: asSeenBy(chat, user)(user)},
        {type: 'RECEIVED_ALL_PREFERENCES', data: [...(db.preferences.get(user.id)?.values() ?? [])]},
        {type: 'RECEIVED_TEAMS_LIST', data: [...db.teams.values()]},
        {type: 'RECEIVED_MY_TEAM_MEMBERS', data: teamMembers},
        {type: 'RECEIVED_MY_TEAM_UNREADS', data: teamMembers.map(({team_id}) => countTeamUnread(chat, user, team_id))},
        {
            type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
            data: {channels: mine.map(({channel}) => channel), channelMembers: mine.map(({member}) => member)},
        },
        {type: 'RECEIVED_CATEGORIES', data: categories},
        {type: 'RECEIVED_CATEGORY_ORDER', data: {teamId, order: categories.map(({id}) => id)}},
        {type: 'RECEIVED_POSTS', data: {posts: threads.threads.map(({post}) => post)}},
        {type: 'RECEIVED_THREADS', data: {...threads, team_id: teamId}},
        {type: 'SELECT_TEAM', data: teamId},
        {type: 'SELECT_CHANNEL', data: getCurrentChannelId(state)},
        {type: 'RECEIVED_POST_SELECTED', data: selectedPostId},
        ...loaded,
    ];
    // The server changes its records in place.
    return rootReducer(initialState, batchActions(structuredClone(answers)));
}

/**
 * Waits until a user sees in a store what the server has: the sidebar, what is unread, the posts that were loaded, the
 * threads. What was not sent yet is left out.
 */
export async function expectSame(chat: Chat, {getState}: Store, what = '', patience = 3000): Promise<void> {
    const deadline = Date.now() + patience;
    for (let quiet = 0; quiet < 3; ) {
        await sleep(10);
        const [seen, expected] = [look(getState()), look(loadAnew(chat, getState()))];
        try {
            assert.deepEqual(seen, expected);
            quiet += 1;
        } catch (error) {
            if (Date.now() > deadline) {
                (error as Error).message = `${what}\n${(error as Error).message}`;
                throw error;
            }
            quiet = 0;
        }
    }
}
