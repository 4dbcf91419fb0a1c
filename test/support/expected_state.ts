/*
 * Builds the state that an app should have, by running the app's own reducers over actions filled
 * with the server's records. The given state decides only the extent: the user, team, channel and
 * open thread, how far back each channel's posts go, how many threads to load, and whether threads
 * are collapsed. createExpectedState gathers the actions, with those for channel posts and the
 * open thread last, and applies them to the initial state as one batch.
 */
import {oldestTime} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {ViewTypes} from '@/model/views';
import {type Action, batchActions} from '@/store/actions';
import {initialState} from '@/store/initial_state';
import {rootReducer} from '@/store/reducers';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThreadCountsInCurrentTeam} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Chat} from '../../server/chat/chat';
import type {UserRow} from '../../server/chat/db';
import {getCategories} from '../../server/chat/rules/channels/categories';
import {countTeamUnread} from '../../server/chat/rules/channels/reading';
import {createPostList} from '../../server/chat/rules/posts/post_lists';
import {getReplies} from '../../server/chat/rules/threads/replies';
import {listThreads} from '../../server/chat/rules/threads/threads';
import {createRecordMapper, getUser} from '../../server/chat/rules/users/users';
import {getListedThreads} from './describe_state';

/** Returns the actions for the posts that a state should have: the loaded part of each channel, and the open thread. */
function createPostActions(chat: Chat, user: UserRow, state: GlobalState): Action[] {
    const {posts, postsInChannel, selectedPostId} = state.entities.posts;
    const collapsedThreads = isCollapsedThreadsEnabled(state);
    const createList = (list: PostRecord[]) =>
        createPostList(chat, user, list, {skipFetchThreads: false, collapsedThreads, collapsedThreadsExtended: false});

    const channels = Object.keys(postsInChannel).flatMap((channelId): Action[] => {
        // The oldest loaded post sets the limit, so that the expected list reaches back as far as
        // the app has loaded, and no further.
        const since = oldestTime(posts, getPostIdsInChannel(state, channelId) ?? []);
        // If the app has loaded back to time 300, server posts from 100, 300 and 400 give the list
        // 400, 300. Since filter returns a new array, reverse leaves the server's own list as it
        // is.
        const data = createList(
            (chat.db.channelPosts.get(channelId) ?? [])
                .filter(post => post.create_at >= since && !post.delete_at && !(collapsedThreads && post.root_id))
                .reverse(),
        );
        return [
            {type: 'RECEIVED_POSTS', data},
            {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId, data, recent: true},
        ];
    });
    const root = chat.db.posts.get(selectedPostId);
    // The root comes first, then its replies. If the server has no such post, or it was deleted,
    // the list is empty, but the actions below still carry it.
    const thread = createList(root && !root.delete_at ? [root, ...getReplies(chat, root.id)] : []);
    return [
        ...channels,
        {type: 'RECEIVED_POSTS', data: thread},
        {type: 'RECEIVED_POSTS_IN_THREAD', data: thread, rootId: selectedPostId},
        {type: 'RECEIVED_POST_SELECTED', data: selectedPostId},
    ];
}

/** Returns the number of threads to load: as many as the state lists, and a full page if that contains all threads. */
function countThreads(state: GlobalState): number {
    const {length} = getListedThreads(state);
    const {total = 0} = getThreadCountsInCurrentTeam(state) ?? {};
    // If the page size were 25, 40 listed threads of 60 would give 40, and 7 of 10 would give 25.
    // In the second case the server can return all 10, so threads that the state lacks show up as
    // a difference.
    return total > ViewTypes.CRT_CHUNK_SIZE ? length : Math.max(length, ViewTypes.CRT_CHUNK_SIZE);
}

/** Creates the state of a new device that has just loaded the same channels and threads as the given state. */
export function createExpectedState(chat: Chat, state: GlobalState): GlobalState {
    const {db} = chat;
    const user = getUser(chat, getCurrentUserId(state));
    const teamId = getCurrentTeamId(state);
    // Keeps the user's channels in the current team, and those with an empty team_id, which belong
    // to no team.
    const channels = [...db.channels.values()].filter(
        ({id, team_id}) => db.channelMembers.get(id)?.has(user.id) && [teamId, ''].includes(team_id),
    );
    // A team in which this user has no membership gives an empty list, which flatMap drops.
    const teamMembers = [...db.teamMembers.values()].flatMap(members => members.get(user.id) ?? []);
    const categories = getCategories(chat, user.id, teamId);
    const threads = listThreads(chat, user, teamId, {
        before: '',
        after: '',
        size: countThreads(state),
        since: 0,
        unread: false,
        deleted: false,
        extended: true,
    });
    // The actions still hold records of the server here; the deep copy at the end detaches them.
    // It copies only data, so a function inside an action would make it throw.
    const actions: Action[] = [
        {type: 'CLIENT_CONFIG_RECEIVED', data: db.config},
        {type: 'RECEIVED_PROFILES_LIST', data: [...db.users.values()].map(createRecordMapper(chat, user))},
        {type: 'RECEIVED_ME', data: createRecordMapper(chat, user)(user)},
        {type: 'RECEIVED_ALL_PREFERENCES', data: [...(db.preferences.get(user.id)?.values() ?? [])]},
        {type: 'RECEIVED_TEAMS_LIST', data: [...db.teams.values()]},
        {type: 'RECEIVED_MY_TEAM_MEMBERS', data: teamMembers},
        {type: 'RECEIVED_MY_TEAM_UNREADS', data: teamMembers.map(({team_id}) => countTeamUnread(chat, user, team_id))},
        {type: 'SELECT_TEAM', data: teamId},
        {
            type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
            data: {channels, channelMembers: channels.flatMap(({id}) => db.channelMembers.get(id)?.get(user.id) ?? [])},
        },
        {type: 'SELECT_CHANNEL', data: getCurrentChannelId(state)},
        {type: 'RECEIVED_CATEGORIES', data: categories},
        {type: 'RECEIVED_CATEGORY_ORDER', data: {teamId, order: categories.map(({id}) => id)}},
        {type: 'RECEIVED_POSTS', data: {posts: threads.threads.map(({post}) => post)}},
        {type: 'RECEIVED_THREADS', data: {...threads, team_id: teamId}},
        ...createPostActions(chat, user, state),
    ];
    // The server changes its records in place.
    return rootReducer(initialState, batchActions(structuredClone(actions)));
}
