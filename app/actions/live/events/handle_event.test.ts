/*
 * Runs the event handlers inside a signed-in client that is connected to a chat server started for
 * these tests. Most tests change something through the server's own rule functions and wait until
 * the client's store shows it; others send a handmade event or pass one straight to `handleEvent`.
 * The server and Ada's client are created once and are not reset, so channels, memberships, counts
 * and statuses carry over from one test to the next. The order therefore matters, above all in the
 * table, where a row often undoes or builds on the one before it.
 */
import {expect, it} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {postRemoved} from '@/actions/posts/action_creators';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {selectPost} from '@/actions/posts/select_post';
import {createPost as sendPost} from '@/actions/posts/send_post';
import {fetchMyCategories} from '@/actions/sidebar/load_categories';
import {openTeam} from '@/actions/teams/open_team';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {parseServerMessage} from '@/client/server_message';
import {isChannelMuted} from '@/model/channels/channels';
import {getChannelByName, getChannelStats, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getNewMessages} from '@/store/selectors/channels/unread_counts';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUser} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {get} from '@/store/selectors/settings/preferences';
import {getCategoriesWhere} from '@/store/selectors/sidebar/categories';
import {getTeam, getTeamMemberships} from '@/store/selectors/teams';
import {getRoles} from '@/store/selectors/users/roles';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import {selectDraft} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import {insertWithoutDuplicates} from '@/utils/records';
import {byName} from '../../../../server/chat/by_name';
import {openDialog} from '../../../../server/chat/integrations/dialogs/dialogs';
import {
    createCategory,
    deleteCategory,
    getCategories,
    orderCategories,
    updateCategories,
} from '../../../../server/chat/rules/channels/categories';
import {getMember} from '../../../../server/chat/rules/channels/channel_access';
import {joinChannel, leaveChannel} from '../../../../server/chat/rules/channels/channel_members';
import {
    archiveChannel,
    createChannel,
    restoreChannel,
    setChannelType,
    updateChannel,
} from '../../../../server/chat/rules/channels/channels';
import {createDirectChannel} from '../../../../server/chat/rules/channels/conversations';
import {setNotifyProps} from '../../../../server/chat/rules/channels/notify_props';
import {viewChannel} from '../../../../server/chat/rules/channels/reading';
import {createPost, pinPost} from '../../../../server/chat/rules/posts/posts';
import {createTeam, joinTeam, leaveTeam, updateTeam} from '../../../../server/chat/rules/teams';
import {deletePreferences, savePreferences} from '../../../../server/chat/rules/users/preferences';
import {setStatus} from '../../../../server/chat/rules/users/statuses';
import {updateUser} from '../../../../server/chat/rules/users/users';
import {startChat} from '../../../../test/support/chat';
import {connect} from '../../../../test/support/connect';
import {enterChannel} from '../../../../test/support/enter_channel';
import {meanwhile} from '../../../../test/support/meanwhile';
import {watchTraffic} from '../../../../test/support/traffic';
import {batchPosts} from '../batch_posts';
import {eventHandlers, handleEvent} from './handle_event';

const server = await startChat();
const {chat, controls} = server;
const {user, channel} = byName(chat);
const [ada, ben, gil] = [user('ada'), user('ben'), user('gil')];
/**
 * Ben creates the team and Ada is not in it yet. The row that adds her needs that, because it
 * first checks that her store has no membership there.
 */
const gamma = createTeam(chat, ben, {name: 'gamma', display_name: 'Gamma'});
/**
 * Written before the client signs in, and in a channel other than the one it opens. The post is
 * thus still missing from the store when a later row saves it as a preference, and has to be
 * loaded.
 */
const savedPost = createPost(chat, ada, {channel_id: channel('budget').id, message: 'Save this.'});

const app = await enterChannel(await server.signIn('ada'), 'planning');
const {teamId, channelId} = app;
// The server's clock is known only to the second otherwise.
app.client.getLatestTime = time => time;
await app.dispatch(fetchMyCategories(teamId));
// Connects last, when the open channel and the categories are stored. From here on, changes on the
// server reach the store as events.
await connect(app);

/**
 * Finds the channel by name in the store, so that a row can also ask about a channel that is not
 * stored yet. The result is then undefined, which the table reads as "not stored".
 */
const memberOf = (state: GlobalState, name: string) =>
    getMyChannelMember(state, getChannelByName(state, name)?.id ?? '');
/**
 * Gives the first category that lists the channel, or undefined if there is none. The table needs
 * no more than a truthy or falsy value.
 */
const isInSidebar = (state: GlobalState, name: string) =>
    getCategoriesWhere(state, ({channel_ids}) => channel_ids.includes(getChannelByName(state, name)?.id ?? ''))[0];
/**
 * The channel counts all its posts and the membership those that were read, so a total of 5 with 3
 * read gives 2. Without a stored membership, the whole total would count as unread.
 */
const unreadIn = (state: GlobalState, name: string) =>
    (getChannelByName(state, name)?.total_msg_count ?? 0) - (memberOf(state, name)?.msg_count ?? 0);
const categoryNamed = (state: GlobalState, name: string) =>
    getCategoriesWhere(state, ({display_name}) => display_name === name)[0];
/**
 * Reads the server's category, not the store's, because the server's functions take its own
 * records. It throws so that a row whose predecessor failed stops with a clear message instead of
 * passing undefined on.
 */
const categoryOnServer = (name: string) => {
    const category = getCategories(chat, ada.id, teamId).find(({display_name}) => display_name === name);
    if (!category) {
        throw new Error(`There is no category "${name}".`);
    }
    return category;
};
/**
 * A function and not a constant, because the rows before it add a category: the ids have to be
 * read when the row runs.
 */
const orderOnServer = () => getCategories(chat, ada.id, teamId).map(({id}) => id);

/** The new content of the store, the change on the server, and a test of the store. */
it.each<[string, () => unknown, (state: GlobalState) => unknown]>([
    [
        'a channel that the user created on another device',
        () => createChannel(chat, ada, {team_id: teamId, type: 'O', name: 'garden', display_name: 'Garden'}),
        state => isInSidebar(state, 'garden'),
    ],
    [
        'a channel that the user was added to',
        () => joinChannel(chat, ada, channel('books'), {by: ben}),
        state => isInSidebar(state, 'books'),
    ],
    [
        'the new name of a channel',
        () => updateChannel(chat, ben, channel('books'), {display_name: 'Library'}),
        state => getChannelByName(state, 'books')?.display_name === 'Library',
    ],
    [
        'that a channel was converted to a private one',
        () => setChannelType(chat, ben, channel('books'), 'P'),
        state => getChannelByName(state, 'books')?.type === 'P',
    ],
    [
        'that a channel is muted',
        () => setNotifyProps(chat, getMember(chat, channel('books').id, ada.id), {mark_unread: 'mention'}),
        state => isChannelMuted(memberOf(state, 'books')),
    ],
    [
        'that the user was removed from a channel',
        () => leaveChannel(chat, ada, channel('books'), ben),
        state => !memberOf(state, 'books'),
    ],
    [
        'a new unread post in another channel',
        () => createPost(chat, ben, {channel_id: channel('budget').id, message: 'Numbers'}),
        state => unreadIn(state, 'budget') === 1,
    ],
    [
        'that the user has read a channel on another device',
        () => viewChannel(chat, ada, channel('budget')),
        state => unreadIn(state, 'budget') === 0,
    ],
    [
        'that a channel was archived',
        () => archiveChannel(chat, ben, channel('budget')),
        state => getChannelByName(state, 'budget')?.delete_at,
    ],
    [
        'that a channel was restored',
        () => restoreChannel(chat, ben, channel('budget')),
        state => getChannelByName(state, 'budget')?.delete_at === 0,
    ],
    [
        'a direct channel that another user has created',
        () => createDirectChannel(chat, gil, ada),
        state => isInSidebar(state, [ada.id, gil.id].sort().join('__')),
    ],
    [
        'the number of members after one has left',
        () => leaveChannel(chat, gil, channel('planning')),
        state => getChannelStats(state, channelId)?.member_count === 2,
    ],
    [
        'the number of members after one has joined',
        () => joinChannel(chat, gil, channel('planning')),
        state => getChannelStats(state, channelId)?.member_count === 3,
    ],
    [
        'the number of pinned posts after another user has pinned one',
        () => pinPost(chat, createPost(chat, ben, {channel_id: channelId, message: 'Pin this.'}), true),
        state => getChannelStats(state, channelId)?.pinnedpost_count === 1,
    ],
    [
        'a team that the user was added to',
        () => joinTeam(chat, ada, gamma),
        state => getTeam(state, gamma.id) && getTeamMemberships(state)[gamma.id],
    ],
    [
        'the new name of a team',
        () => updateTeam(chat, gamma, {display_name: 'Gardeners'}),
        state => getTeam(state, gamma.id)?.display_name === 'Gardeners',
    ],
    [
        'that the user was removed from a team',
        () => leaveTeam(chat, ada, gamma),
        state => !getTeamMemberships(state)[gamma.id],
    ],
    [
        'the new status of a user',
        () => setStatus(chat, ben.id, 'dnd'),
        state => getStatusForUserId(state, ben.id) === 'dnd',
    ],
    [
        'the new name of another user',
        () => updateUser(chat, ben, {first_name: 'Benjamin'}),
        state => getUser(state, ben.id)?.first_name === 'Benjamin',
    ],
    [
        "the signed-in user's new name, and the fields that only this user may see",
        () => updateUser(chat, ada, {first_name: 'Adele'}),
        state => getCurrentUser(state)?.first_name === 'Adele' && getCurrentUser(state)?.notify_props,
    ],
    [
        "the permissions of the user's new role",
        () => controls.sendEvent('user_role_updated', {roles: 'system_user system_guest'}, {user_id: ada.id}),
        state => getRoles(state).system_guest,
    ],
    [
        'the new permissions of a role',
        () => controls.sendEvent('role_updated', {role: JSON.stringify({name: 'system_guest', permissions: ['sing']})}),
        state => getRoles(state).system_guest?.permissions.includes('sing'),
    ],
    [
        'that a role was removed',
        () => controls.sendEvent('role_removed', {role: JSON.stringify({name: 'system_guest'})}),
        state => !getRoles(state).system_guest,
    ],
    [
        'a preference',
        () => savePreferences(chat, ada.id, [{category: 'display', name: 'use_military_time', value: 'true'}]),
        state => get(state, 'display', 'use_military_time') === 'true',
    ],
    [
        'that a preference was deleted',
        () => deletePreferences(chat, ada.id, [{category: 'display', name: 'use_military_time'}]),
        state => !get(state, 'display', 'use_military_time'),
    ],
    [
        'a saved post that was not loaded',
        () => savePreferences(chat, ada.id, [{category: 'flagged_post', name: savedPost.id, value: 'true'}]),
        state => getPost(state, savedPost.id),
    ],
    [
        'the new configuration of the server',
        () => controls.changeConfig({SiteName: 'Garden chat'}),
        state => getConfig(state).SiteName === 'Garden chat',
    ],
    [
        'a dialog',
        () => openDialog(chat, ada, 'timeoff'),
        state => state.entities.integrations.dialog?.dialog?.callback_id === 'timeoff',
    ],
    [
        'a group that the user is in',
        () => controls.sendEvent('received_group', {group: JSON.stringify({id: 'g', name: 'gardeners'})}),
        state => state.entities.groups.groups.g,
    ],
    [
        'a new sidebar category',
        () => createCategory(chat, ada.id, teamId, {display_name: 'Outside', channel_ids: []}),
        state => categoryNamed(state, 'Outside'),
    ],
    [
        'the order of the categories',
        () =>
            orderCategories(
                chat,
                ada.id,
                teamId,
                insertWithoutDuplicates(orderOnServer(), categoryOnServer('Outside').id, 0),
            ),
        state => categoryNamed(state, 'Outside')?.id === state.entities.channelCategories.orderByTeam[teamId]?.[0],
    ],
    [
        'the new name of a category',
        () => {
            // Looked up by the name that an earlier row gave it. The next row finds the category
            // as "In", so these rows work only in this order.
            const category = categoryOnServer('Outside');
            // The map leads from the category as it is to its replacement. The new name goes into
            // a copy, so the two can still be told apart.
            updateCategories(chat, ada.id, teamId, new Map([[category, {...category, display_name: 'In'}]]));
        },
        state => categoryNamed(state, 'In'),
    ],
    [
        'that a category was deleted',
        () => deleteCategory(chat, ada.id, categoryOnServer('In')),
        state => !categoryNamed(state, 'In'),
    ],
])('stores %s', async (_content, change, isStored) => {
    // Proves that the wait below can't succeed with old content. It also ties rows together:
    // "restored" tests for a `delete_at` of 0, which is false here only because the row before has
    // archived the channel. Likewise, the row about reading needs the 1 unread post of the row
    // before it.
    expect(isStored(app.getState())).toBeFalsy();
    change();
    // The change returns before its event has reached the client, so the store has to be watched.
    // The test fails if the content never appears.
    await app.until(isStored);
});

// The client learns of the conversation from an event and then requests the channel. The total in
// the answer may already include messages whose own events arrive as well, and adding those again
// would give more than 2.
it('counts each message of a new conversation once', async () => {
    const {id, name} = createDirectChannel(chat, user('lena'), ada);
    // Both are sent without waiting for the client, so that their events can overlap with the
    // loading of the channel.
    const messages = ['Hello', 'Are you there?'].map(message =>
        createPost(chat, user('lena'), {channel_id: id, message}),
    );
    await app.until(state => messages.every(message => getPost(state, message.id)));
    expect(unreadIn(app.getState(), name)).toBe(2);
});

it("counts only the posts after the user's own latest post, also if all arrive together", async () => {
    const {id: channel_id} = channel('budget');
    // With a `root_id`, the post is a reply in that thread; without one, it starts its own.
    const postMessage = (author: typeof ben, message: string, root_id?: string) =>
        createPost(chat, author, {channel_id, message, root_id});
    const question = postMessage(ben, 'When, @ada?');
    postMessage(ben, 'Today?');
    postMessage(ada, 'Tomorrow.');
    postMessage(ben, 'Good.');
    const last = postMessage(ben, 'See you, @ada.', question.id);
    // Waits for the last post alone. Waiting after each one would spread them out, and the case of
    // posts that arrive together would not be tested.
    await app.until(state => getPost(state, last.id));
    expect(unreadIn(app.getState(), 'budget')).toBe(2);
    expect(memberOf(app.getState(), 'budget')).toMatchObject({mention_count: 1, mention_count_root: 0});
    expect(getPost(app.getState(), question.id)?.reply_count).toBe(1);
});

// An answer that the server prepared before the channel was viewed still contains the old mention.
// Storing its counts after the event of the view would make the channel unread again.
it('keeps a channel read that was read on another device during a request', async () => {
    const {id: channel_id} = channel('budget');
    const question = createPost(chat, ben, {channel_id, message: 'Done, @ada?'});
    await app.until(state => getPost(state, question.id));
    // Read on this device without telling the server.
    app.dispatch({type: 'CHANNEL_READ', data: {channelId: channel_id}});
    // Views the channel on the server, then posts in another channel as a marker. Its event
    // follows that of the view, so once this post is stored, the client has also received the
    // view.
    const readElsewhere = () => {
        viewChannel(chat, ada, channel('budget'));
        const next = createPost(chat, ben, {channel_id: channelId, message: 'Next'});
        return app.until(state => getPost(state, next.id));
    };
    // Has to be set up before the channels are loaded, as it waits for the request to the
    // memberships and acts while that is running.
    meanwhile(app, readElsewhere, '/channels/members');
    await app.dispatch(loadChannelsForTeam(teamId));
    expect(memberOf(app.getState(), 'budget')?.mention_count).toBe(0);
});

it('marks the channel behind the threads screen as read when the user reads it on another device', async () => {
    // The channel stays the current one but is no longer on the screen, so Ben's post counts as
    // unread. With the channel in view, there would be nothing for the other device to mark as
    // read.
    app.dispatch({type: 'VIEWING_GLOBAL_THREADS_SCREEN'});
    createPost(chat, ben, {channel_id: channelId, message: 'Behind the threads'});
    await app.until(state => unreadIn(state, 'planning') === 1);
    viewChannel(chat, ada, channel('planning'));
    await app.until(state => unreadIn(state, 'planning') === 0);
    // Closes the threads screen again, because the next tests use the same client and expect the
    // channel to be in view.
    app.dispatch({type: 'NOT_VIEWING_GLOBAL_THREADS_SCREEN'});
});

it('marks the open channel as read that the user marked as unread and then reads on another device', async () => {
    const {settle} = watchTraffic(app);
    // Slows down the reports that this client sends when it views the channel. Calls of
    // `viewChannel` in the test act on the server directly and are not delayed.
    controls.delay('POST /channels/members/:id/view', 100);
    const post = createPost(chat, ben, {channel_id: channelId, message: 'For later'});
    await app.until(state => getPost(state, post.id));
    // Marks the channel as unread from this post on, which gives a count of 1. From now on, an
    // event about a view is not enough to make it read: the server must know of a later view.
    await app.dispatch(setUnreadPost(ada.id, post.id));
    // The event of an earlier view on this device can arrive late.
    chat.hub.publish('channel_viewed', {channel_id: channelId}, {user_id: ada.id});
    createPost(chat, ben, {channel_id: channelId, message: 'Also for later'});
    // A count of 2 shows that the late event has not cleared the mark: "For later" is still
    // unread, and the new post was added to it.
    await app.until(state => unreadIn(state, 'planning') === 2);
    // The late event makes the app ask for later views, and the user's own message counts as one.
    await settle();
    createPost(chat, ada, {channel_id: channelId, message: 'From another device'});
    await app.until(state => unreadIn(state, 'planning') === 0);

    // Marks from the first post again. Three posts are unread this time, as Ada's own message
    // after it is included in the count.
    await app.dispatch(setUnreadPost(ada.id, post.id));
    await app.until(state => unreadIn(state, 'planning') === 3);
    // This view is later than the one stored with the mark, so the client accepts it and the count
    // falls to 0.
    viewChannel(chat, ada, channel('planning'));
    await app.until(state => unreadIn(state, 'planning') === 0);
});

// The root's reply count comes with the loaded thread, while each reply also arrives as an event.
// A reply must be neither missed nor counted twice, whichever comes first.
it('counts two replies in a burst whose root post is not stored', async () => {
    const {id: channel_id} = channel('budget');
    const root = createPost(chat, ada, {channel_id, message: 'Any news?'});
    await app.until(state => getPost(state, root.id));
    // Removes the root from the client's store but not from the server. The next reply then refers
    // to a post that the client has to request.
    app.dispatch(postRemoved(root));
    const answer = (message: string) => createPost(chat, ben, {channel_id, root_id: root.id, message});
    // Sends the second reply while the thread is being loaded and waits until it is stored, so
    // that it arrives before the answer to that request is handled.
    const answerAgain = () => {
        const second = answer('Yes');
        return app.until(state => getPost(state, second.id));
    };
    meanwhile(app, answerAgain, `${root.id}/thread`);
    // This reply starts the request for the thread, during which "Yes" is sent. Both together make
    // the expected count of 2.
    answer('No');
    await app.until(state => getPost(state, root.id)?.reply_count === 2);
});

it("keeps the number of new messages in the open channel until the user's own message", async () => {
    const getCount = () => app.getState().views.channel.unreadMessageCount[channelId];
    // Posts from the first second of a connection may count as missed.
    app.dispatch({type: 'WEBSOCKET_CLOSED', timestamp: 1});
    app.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: 1});
    for (const count of [0, 30]) {
        app.dispatch({type: 'SET_UNREAD_MSG_COUNT', data: {channelId, count}});
    }
    // The order is needed: Ben's post must leave the 30 as they are, and then Ada's own message
    // sets them to 0. The other way round, the first step would have nothing left to keep.
    for (const [author, count] of [
        [ben, 30],
        [ada, 0],
    ] as const) {
        const post = createPost(chat, author, {channel_id: channelId, message: 'One more'});
        await app.until(state => getPost(state, post.id));
        expect(getCount()).toBe(count);
    }
});

it('counts posts from before the connection as new messages in the open channel', async () => {
    app.dispatch({type: 'WEBSOCKET_CLOSED', timestamp: 1});
    // Puts the start of the connection a minute into the future, so a post written now is older
    // than the connection and counts as missed.
    app.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + 60_000});
    const {id} = createPost(chat, ben, {channel_id: channelId, message: 'Missed'});
    await app.until(state => getPost(state, id));
    expect(getNewMessages(app.getState(), channelId).count).toBe(1);
});

// An ephemeral post is shown to one user and is not part of the channel's history. Counting it
// would put the client's total one above the server's and make the channel look newer than it is.
it('does not count an ephemeral post in the current channel', async () => {
    const {id, total_msg_count} = channel('planning');
    const hint = {id: 'hint', channel_id: id, user_id: ben.id, root_id: '', type: 'system_ephemeral', message: 'Psst'};
    const time = chat.now();
    const post = JSON.stringify({...hint, create_at: time, update_at: time});
    const before = getChannelByName(app.getState(), 'planning');
    // Sends the event to Ada without creating a post on the server, whose total therefore stays as
    // it was read above.
    controls.sendEvent('ephemeral_message', {post}, {user_id: ada.id});
    await app.until(state => getPost(state, 'hint'));
    // The total is compared with the server's, and the time of the last post with the one stored
    // before the event.
    expect(getChannelByName(app.getState(), 'planning')).toMatchObject({
        total_msg_count,
        last_post_at: before?.last_post_at,
    });
});

it('keeps the open channel if the user has joined it again before the event of leaving it arrives', async () => {
    const missed = createPost(chat, ben, {channel_id: channelId, message: 'Has Ada left?'});
    await app.until(state => getPost(state, missed.id));
    // Takes the post out of the store, so that its return at the end proves that the channel's
    // posts were loaded again.
    app.dispatch(postRemoved(missed));
    const data = {channel_id: channelId, remover_id: ada.id};
    // Handles the event directly, without a removal on the server. When the client asks, Ada is
    // still a member, just as if she had already joined again.
    await app.dispatch(handleEvent({event: 'user_removed', data, broadcast: {user_id: ada.id}}));
    expect(memberOf(app.getState(), 'planning')).toBeDefined();
    await app.until(state => getPost(state, missed.id));
});

it('opens the default channel when the user is removed from the current one, and reports the removal', async () => {
    const reported: unknown[] = [];
    app.events.on('removed_from_channel', name => reported.push(name));
    // Listens before Ada is removed, since an event emitted earlier would be missed. The promise
    // resolves with the team's id.
    const moved = new Promise(resolve => app.events.on('switch_to_default_channel', resolve));
    const {id: root_id} = createPost(chat, ben, {channel_id: channelId, message: 'Any news?'});
    await app.until(state => getPost(state, root_id));
    // Two posts for the channel and one for the thread, because failed posts are rescued into
    // separate drafts.
    for (const post of [{message: 'Unsent'}, {message: 'Unsent, too'}, {message: 'Unsent reply', root_id}]) {
        controls.fail('POST /posts', 503);
        await app.dispatch(sendPost({channel_id: channelId, ...post}));
    }
    // Ben is passed as the one who removes her. Without him, it would count as Ada leaving, which
    // is not reported.
    leaveChannel(chat, ada, channel('planning'), ben);
    expect(await moved).toBe(teamId);
    expect(reported).toEqual(['Planning']);
    // The two failed messages become one draft, in the order in which they were written and
    // separated by a line break. The reply goes into the draft of its thread instead.
    expect(selectDraft(app.getState(), channelId)?.draft).toBe('Unsent\nUnsent, too');
    expect(selectDraft(app.getState(), channelId, root_id)?.draft).toBe('Unsent reply');
    // Exactly one notice is expected, although three posts failed. It names the thread by the text
    // of its root post.
    expect(app.told).toMatchObject([{values: {channelName: 'Planning', thread: 'Any news?'}}]);
});

it('reports the removal from the channel of an open thread, and keeps the current channel', async () => {
    const reported: unknown[] = [];
    app.events.on('removed_from_channel', name => reported.push(name));
    // Makes another channel the current one, so that planning is open only through its thread. Ada
    // also has to join planning again, because the test before removed her.
    app.dispatch({type: 'SELECT_CHANNEL', data: channel('off-topic').id});
    joinChannel(chat, ada, channel('planning'));
    const {id} = createPost(chat, ben, {channel_id: channelId, message: 'Who is in?'});
    await app.until(state => getPost(state, id));
    app.dispatch(selectPost(id));
    leaveChannel(chat, ada, channel('planning'), ben);
    await expect.poll(() => reported).toEqual(['Planning']);
    expect(getCurrentChannelId(app.getState())).toBe(channel('off-topic').id);
});

it('reports no removal when the user leaves the current channel on another device', async () => {
    const reported: unknown[] = [];
    app.events.on('removed_from_channel', name => reported.push(name));
    const moved = new Promise(resolve => app.events.on('switch_to_default_channel', resolve));
    app.dispatch({type: 'SELECT_CHANNEL', data: channel('off-topic').id});
    // With nobody given as the remover, Ada leaves by herself.
    leaveChannel(chat, ada, channel('off-topic'));
    // Waits until the event has been handled. Checked at once, the empty list would prove nothing.
    await moved;
    expect(reported).toEqual([]);
});

it('opens the first channel that a guest without channels is added to', async () => {
    joinTeam(chat, gil, gamma);
    const guest = await server.signIn('gil');
    await guest.dispatch(handleTeamChange(gamma.id));
    await guest.dispatch(openTeam(gamma.id));
    await connect(guest);
    // Confirms the starting point: the guest is in the team but has no channel, so none is open.
    expect(getCurrentChannelId(guest.getState())).toBe('');
    const welcome = createChannel(chat, ben, {team_id: gamma.id, type: 'P', name: 'welcome', display_name: 'Welcome'});
    joinChannel(chat, gil, welcome, {by: ben});
    await guest.until(state => getCurrentChannelId(state) === welcome.id);
});

// A guest may know a user only through shared channels. Cleo's profile must stay while one is
// left, go with the last one, and be loaded again when she joins one.
it('knows only the users who share a channel with a guest', async () => {
    const guest = await enterChannel(await server.signIn('gil'), 'planning');
    const cleo = user('cleo');
    const share = (name: string) => {
        const shared = createChannel(chat, ben, {team_id: teamId, type: 'O', name, display_name: name});
        joinChannel(chat, gil, shared);
        joinChannel(chat, cleo, shared);
        return shared;
    };
    const [lawn, pond] = [share('lawn'), share('pond')];
    await guest.dispatch(getMissingProfilesByIds([cleo.id]));
    const {settle} = watchTraffic(guest);
    // This client is not connected, so each event is passed to it by hand. Handling it can start
    // further requests, which have to end before the store is read.
    const isKnownAfter = async (event: 'user_added' | 'user_removed', {id}: {id: string}) => {
        await guest.dispatch(handleEvent({event, data: {user_id: cleo.id}, broadcast: {channel_id: id}}));
        await settle();
        return getUser(guest.getState(), cleo.id) !== undefined;
    };
    // They share two channels, lawn and pond. After lawn, pond is left and Cleo stays known; after
    // pond, none is left and she is removed.
    leaveChannel(chat, cleo, lawn);
    expect(await isKnownAfter('user_removed', lawn)).toBe(true);
    leaveChannel(chat, cleo, pond);
    expect(await isKnownAfter('user_removed', pond)).toBe(false);
    joinChannel(chat, cleo, pond);
    expect(await isKnownAfter('user_added', pond)).toBe(true);
});

it('logs messages that it cannot parse, and handles the next ones', async () => {
    const logged: unknown[] = [];
    app.events.on('LOG_ERROR', error => logged.push(error));
    // The message itself is cut off here. In the next one, the message is intact but the post
    // inside it is cut off; both end in a syntax error.
    app.dispatch(handleEvent(parseServerMessage('{"event":')));
    controls.sendEvent('post_edited', {post: '{"id":'});
    // This is valid JSON but not a post, so the shape rejects it with a type error. The same
    // happens to the post and the user without an id, and to the status without a user.
    controls.sendEvent('post_edited', {post: 'null'});
    controls.sendEvent('posted', {post: JSON.stringify({channel_id: channelId, message: 'No id'})});
    controls.sendEvent('user_updated', {user: {username: 'nobody'}});
    controls.sendEvent('status_change', {status: 'away'});
    // Every plain object inherits a property of this name, so a careless lookup would take it for
    // a handler. It must be ignored as an unknown event and adds nothing to the log.
    controls.sendEvent('constructor', {});
    // A valid event after the broken ones. Once it is stored, those sent before it have been
    // handled and the log is complete.
    setStatus(chat, ben.id, 'away');
    await app.until(state => getStatusForUserId(state, ben.id) === 'away');
    const [syntaxError, typeError] = [expect.any(SyntaxError), expect.any(TypeError)];
    expect(logged).toEqual([syntaxError, syntaxError, typeError, typeError, typeError, typeError]);
});

it('handles the other events if one is invalid', async () => {
    const listener = await enterChannel(await server.signIn('ada'), 'budget');
    const take = batchPosts(messages => listener.dispatch(handleEvent(...messages)));
    // Turning this object into a string throws, because its `toString` is not a function. It
    // survives `JSON.stringify`, so it also reaches the handlers from inside a post.
    const damaged = {toString: 1};
    // The given fields come last and replace the valid defaults, so each damaged post has just one
    // bad field.
    const announce = (fields: object) => {
        const channel_id = listener.channelId;
        const post = {id: chat.newId(), channel_id, user_id: ben.id, create_at: Date.now(), ...fields};
        take({event: 'posted', data: {post: JSON.stringify(post)}, broadcast: {channel_id}});
    };
    take({event: 'typing', broadcast: {channel_id: damaged as never}});
    take({event: 'thread_read_changed', data: {thread_id: damaged}});
    take({event: 'posted', broadcast: {channel_id: damaged as never}});
    announce({message: 'Before'});
    // Places the damaged posts between two good ones, in one burst. An error in any of them must
    // not take the rest of the batch with it.
    for (const field of ['root_id', 'type', 'create_at', 'props', 'metadata', 'file_ids']) {
        announce({message: 'Damaged', [field]: damaged});
    }
    announce({message: 'After'});
    // Asks for the two good messages and leaves open whether a damaged post is shown.
    await expect.poll(listener.getMessages).toEqual(expect.arrayContaining(['Before', 'After']));
});

it('handles events without data', async () => {
    const listener = await enterChannel(await server.signIn('ada'), 'budget');
    await connect(listener);
    const failures: unknown[] = [];
    const onFailure = (error: unknown) => failures.push(error);
    // Handlers also start work that nobody waits for. If it fails, awaiting the dispatch does not
    // show it, but the process reports an unhandled rejection.
    process.on('unhandledRejection', onFailure);
    for (const event of Object.keys(eventHandlers)) {
        // Without `data` and `broadcast`, the parser fills in empty objects, so every handler
        // meets missing fields.
        await listener.dispatch(handleEvent({event}));
    }
    // Shows that the client still handles events after all of these, and gives late failures time
    // to appear before the check.
    setStatus(chat, ben.id, 'dnd');
    await listener.until(state => getStatusForUserId(state, ben.id) === 'dnd');
    // The listener belongs to the whole process and would otherwise outlive this test.
    process.off('unhandledRejection', onFailure);
    expect(failures).toEqual([]);
});
