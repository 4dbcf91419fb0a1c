/*
 * Runs the client's actions against one in-process chat server and checks what a resync repairs
 * after the connection was away. A test typically signs a user in, opens a channel, connects, and
 * then cuts the connection with `close(true)` or `dropSockets`. While no events arrive, it changes
 * the server's data through the server's own rule functions, and connects again. The resync goes
 * on after `connect` returns, so results are polled with `until`, `expect.poll` or `settle`. The
 * server's data is shared by the tests, so some of them put back what they changed, and the order
 * of the tests matters.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {readRequestsOf} from '@/actions/channels/view_reports';
import {saveDraft} from '@/actions/drafts/save_draft';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {selectPost} from '@/actions/posts/select_post';
import {createPost as sendPost} from '@/actions/posts/send_post';
import {addUserToTeam} from '@/actions/teams/join_team';
import {getTeamByName} from '@/actions/teams/load_teams';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {getThreads} from '@/actions/threads/load_threads';
import {getStatusesByIds} from '@/actions/users/statuses';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getNewMessages, getUnreadChannelIds} from '@/store/selectors/channels/unread_counts';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getPost, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import {getMyTeams, getTeamMemberships} from '@/store/selectors/teams';
import {getThreadCountsInCurrentTeam} from '@/store/selectors/threads';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {joinChannel, leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {setChannelType} from '../../../server/chat/rules/channels/channels';
import {viewChannel} from '../../../server/chat/rules/channels/reading';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {createTeam, updateTeam} from '../../../server/chat/rules/teams';
import {setStatus} from '../../../server/chat/rules/users/statuses';
import {updateUser} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {watchTraffic} from '../../../test/support/traffic';
import {close} from './close_connection';

const {chat, controls, signIn} = await startChat();
const {channel, team, user} = byName(chat);
controls.changeConfig({CollapsedThreads: 'always_on', EnableReliableWebSockets: 'false'});

it('loads posts from between the opening of the socket and the first event', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {settle} = watchTraffic(ada);
    const send = ada.webSocket.sendMessage.bind(ada.webSocket);
    // Does nothing until the replacement of `sendMessage` below has caught a message.
    let signInToEvents = () => {};
    // Keeps the client's message back instead of sending it. The server therefore doesn't start
    // its events, and `doReconnect` stays at `await webSocket.firstEvent` for as long as the test
    // wants.
    ada.webSocket.sendMessage = (...message) => {
        signInToEvents = () => send(...message);
    };
    controls.dropSockets('ada');
    // The loss has to be seen first. The old connection would otherwise fulfil the next wait at
    // once.
    await ada.until(({websocket}) => !websocket.connected);
    await ada.until(({websocket}) => websocket.connected);
    // If the resync requested the posts as soon as the socket opened, the response would arrive
    // here, before the post exists, and the test would fail.
    await settle();
    // Ada isn't signed in to events yet, so no event brings this post. It can reach her only by a
    // request that is made after the first event.
    createPost(chat, user('ben'), {channel_id: ada.channelId, message: 'Just in between'});
    signInToEvents();
    await expect.poll(() => ada.getMessages()[0]).toBe('Just in between');
});

it('loads the statuses that have changed without an event', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id} = user('lena');
    await ada.dispatch(getStatusesByIds([id]));
    ada.dispatch(close(true));
    // Ada is disconnected, so she gets no event about this. Only the `refreshStatuses` of the
    // resync can bring the new status.
    setStatus(chat, id, 'online');
    await connect(ada);
    await ada.until(state => getStatusForUserId(state, id) === 'online');
});

it('marks the open channel as read only when its missed posts are loaded', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    await connect(ben);
    // Reads the server's record and not Ben's store, because the question is when his app tells
    // the server that the channel is read.
    const countMentions = () => chat.db.channelMembers.get(ben.channelId)?.get(user('ben').id)?.mention_count;
    // Stops only the posts. The rest of the resync can run to its end and would reveal a channel
    // that is marked as read too early.
    controls.hold('GET /channels/:id/posts');
    ben.dispatch(close(true));
    createPost(chat, user('ada'), {channel_id: ben.channelId, message: '@ben'});
    // Taken after the mention was written, so the number includes it. It must stay the same while
    // the posts are held.
    const missed = countMentions();
    await connect(ben);
    // The channel becomes unread in the store when the resync has stored the channel's data, so
    // from here on a premature read would be possible.
    await ben.until(state => getUnreadChannelIds(state).includes(ben.channelId));
    // Gives a premature read request the time to reach the server. The next check could otherwise
    // pass merely because it came first.
    await sleep(200);
    expect(countMentions()).toBe(missed);
    controls.release('GET /channels/:id/posts');
    await expect.poll(countMentions).toBe(0);
});

it('counts the missed posts of the open channel as new messages, but none that the user has read elsewhere', async () => {
    // The apps of earlier tests would read the posts.
    controls.endSessions('ada');
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const {settle} = watchTraffic(ada);
    await connect(ada);
    // Starts from a channel that is read to its end, so that the count below consists of missed
    // posts alone.
    await ada.dispatch(markChannelViewedAndRead(ada.channelId));
    // The read request has to be through before the connection closes, or it could mix with the
    // posts that follow.
    await settle();
    ada.dispatch(close(true));
    // Returns the post, because the time of Ada's answer is compared at the end.
    const write = (name: string, message: string) => createPost(chat, user(name), {channel_id: ada.channelId, message});
    write('ben', 'Are you there?');
    // She answers on another device.
    const answer = write('ada', 'Yes.');
    // Five posts are missed in total. Ben's question comes before Ada's answer, and the answer is
    // her own, which leaves these three as new.
    for (const message of ['One', 'Two', 'Three']) {
        write('ben', message);
    }
    // As if she had read the channel here a while ago: the server's clock is known only to the second.
    readRequestsOf(ada.services).clear();
    await connect(ada);
    await ada.until(state => getNewMessages(state, ada.channelId).count === 3);
    // The boundary of the new messages is the moment of her answer, not the moment when this app
    // was last connected.
    expect(getNewMessages(ada.getState(), ada.channelId).viewedAt).toBe(answer.create_at);
});

it('leaves the user in a team without stored channels that they open during the resync', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const onLost = vi.fn();
    // Listens for the event that would send Ada to a default channel if the resync took her
    // current channel for lost.
    ada.events.on('switch_to_default_channel', onLost);
    const {settle, take} = watchTraffic(ada);
    // Keeps the resync waiting in `fetchMe`, which opens a gap in which Ada can change the team.
    controls.hold('GET /users/:id/teams/unread');
    controls.dropSockets('ada');
    // The request shows that the resync has already noted the old team as the one whose channels
    // it will load. `hold` takes the route's pattern, whereas the traffic lists the path with
    // `me`.
    await expect.poll(() => take().requests).toContain('GET /users/me/teams/unread');
    // The resync still loads the channels of the team that was open before. `leaveLostPlaces`
    // compares that team with the current one and, as they differ, doesn't judge the open channel.
    await ada.dispatch(handleTeamChange(team('beta').id));
    controls.release('GET /users/:id/teams/unread');
    // Nothing may happen here, so the check must wait until the resync is through. Before that it
    // would pass without proving anything.
    await settle();
    expect(onLost).not.toHaveBeenCalled();
});

it('keeps the user in a team that they join and open during the resync', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {settle, take} = watchTraffic(ada);
    const unreads = 'GET /users/:id/teams/unread';
    controls.hold(unreads);
    controls.dropSockets('ada');
    await expect.poll(() => take().requests).toContain('GET /users/me/teams/unread');
    // The team is created while the resync is under way, so the memberships that the resync loads
    // may not contain it.
    const {id} = createTeam(chat, user('ben'), {name: 'gamma', display_name: 'Gamma'});
    await ada.dispatch(getTeamByName('gamma'));
    await ada.dispatch(addUserToTeam(id, user('ada').id));
    await ada.dispatch(handleTeamChange(id));
    controls.release(unreads);
    await settle();
    // `addJoinedTeams` compares the state before the resync with the current one and adds the new
    // membership to the response. Without that, `leaveLostTeams` would work with a list in which
    // the team is missing.
    expect(getTeamMemberships(ada.getState())).toHaveProperty(id);
    expect(getCurrentTeamId(ada.getState())).toBe(id);
});

// With "before", the resync itself finds the restored team. With "after", the resync finds no
// team, and the news comes over the new connection.
it.each(['before', 'after'])('returns to the only team of a user if it is restored %s a reconnect', async time => {
    updateTeam(chat, team('alpha'), {delete_at: 0});
    const gil = await enterChannel(await signIn('gil'), 'planning');
    await connect(gil);
    updateTeam(chat, team('alpha'), {delete_at: chat.now()});
    // Gil must have lost the team in his store before he disconnects. Otherwise there would be
    // nothing to return from.
    await gil.until(state => getMyTeams(state).length === 0);
    const restore = () => updateTeam(chat, team('alpha'), {delete_at: 0});
    gil.dispatch(close(true));
    // Replaces the service by a spy, whose call is the sign that the app has left the page without
    // teams.
    gil.services.leaveTeamsPage = vi.fn();
    if (time === 'before') {
        restore();
    }
    await connect(gil);
    if (time === 'after') {
        // Restoring the team earlier could let the resync find it, which is the other case.
        await gil.until(state => getCurrentTeamId(state) === '');
        restore();
    }
    // Polls the spy itself, so the matcher is repeated until the call has happened.
    await expect.poll(() => gil.services.leaveTeamsPage).toHaveBeenCalled();
    expect(getMyTeams(gil.getState())).toHaveLength(1);
});

it('tells a user who is answering in a thread above another channel that its own is lost', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    await connect(ben);
    // Ben has "planning" open, but the thread that he answers belongs to "budget". The loss
    // therefore concerns a channel that isn't the current one.
    const {id: channelId} = channel('budget');
    const {id: rootId} = createPost(chat, user('ada'), {channel_id: channelId, message: 'Who pays?'});
    // The root post has to arrive while Ben is still connected, since the warning quotes its text.
    await ben.until(state => getPost(state, rootId));
    ben.dispatch(selectPost(rootId));
    // The unfinished answer is what Ben would lose with the channel. The draft belongs to the
    // thread, because its key contains `rootId`.
    ben.dispatch(saveDraft({channelId, rootId}, 'I do'));
    ben.dispatch(close(true));
    leaveChannel(chat, user('ben'), channel('budget'), user('ada'));
    await connect(ben);
    // An array in `toMatchObject` must also have the same length, so this expects exactly one
    // message to Ben.
    await expect.poll(() => ben.told).toMatchObject([{values: {channelName: 'Budget', thread: 'Who pays?'}}]);
    // Takes Ben into the channel again, because the next test opens "budget" as him.
    joinChannel(chat, user('ben'), channel('budget'));
});

it('removes the posts of a channel that the user has lost meanwhile, except for unsent ones', async () => {
    const ben = await enterChannel(await signIn('ben'), 'budget');
    const {id: channel_id} = channel('budget');
    const {id} = createPost(chat, user('ada'), {channel_id, message: 'Ben is too expensive.'});
    await connect(ben);
    await ben.until(state => getPost(state, id));
    ben.dispatch(close(true));
    // Makes the server refuse the next post, so that the message exists in Ben's app alone and no
    // reload could bring it back.
    controls.fail('POST /posts');
    await ben.dispatch(sendPost({channel_id, message: 'We need more money.'}));
    leaveChannel(chat, user('ben'), channel('budget'), user('ada'));
    await connect(ben);
    await ben.until(state => !getPost(state, id));
    // The text of the unsent message survives as the channel's draft, although the channel's posts
    // are removed.
    expect(ben.getState().views.channel.drafts[channel_id]?.draft).toBe('We need more money.');
});

it('forgets a public channel that was made private before the user was removed', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    const books = channel('books');
    await connect(ben);
    ben.dispatch(close(true));
    // The order matters: while the channel is public, Ben could still find it without being a
    // member. Only as a private one does it vanish for him with his membership.
    setChannelType(chat, user('ada'), books, 'P');
    leaveChannel(chat, user('ben'), books, user('ada'));
    await connect(ben);
    // Checks for the channel's whole record, not just for Ben's membership in it.
    await ben.until(state => !getAllChannels(state)[books.id]);
});

it('loads the changed permissions of a role', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    await ben.dispatch(loadChannelsForTeam(ben.teamId));
    await connect(ben);
    const countPermissions = () => ben.getState().entities.roles.roles.channel_user?.permissions.length;
    // Makes sure that the role is stored with permissions, so that the 0 below is a change.
    expect(countPermissions()).toBeGreaterThan(0);
    ben.dispatch(close(true));
    const role = chat.db.roles.get('channel_user');
    // `splice(0)` empties the server's own array in place and returns its former content, which
    // the last line puts back for later tests. Editing the database directly sends no event.
    const permissions = role?.permissions.splice(0) ?? [];
    await connect(ben);
    await expect.poll(countPermissions).toBe(0);
    role?.permissions.push(...permissions);
});

it('retries failed requests until the server responds', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id: channel_id} = channel('planning');
    const root = createPost(chat, user('ada'), {channel_id, message: 'Who waters the plants?'});
    await ada.dispatch(getThreads(user('ada').id, ada.teamId));
    // The selected thread is loaded by `reloadScreen` in a request of its own, next to the
    // channel's posts.
    ada.dispatch(selectPost(root.id));

    // Refusing comes before dropping. The client could otherwise be connected again before the
    // posts below are written, and would get them as events.
    controls.refuseSockets(true);
    controls.dropSockets('ada');
    await ada.until(({websocket}) => !websocket.connected);
    // Four replies with a mention each: the thread count must reach 4, and the thread must hold 5
    // posts including its root.
    for (const message of ['@ada you do.', '@ada please!', '@ada?', '@ada…']) {
        createPost(chat, user('ben'), {channel_id, root_id: root.id, message});
    }
    createPost(chat, user('ben'), {channel_id, message: 'I did it.'});
    const routes = ['threads', 'channels/members', 'channels/categories'].map(route => `/users/:id/teams/:id/${route}`);
    // Lets requests of different parts of the resync fail: threads, channels, the user's data, and
    // the posts on the screen. The status 503 stands for a server that is temporarily unavailable.
    for (const route of [...routes, '/users/me', '/channels/:id/posts', '/posts/:id/thread']) {
        controls.fail(`GET ${route}`, 503);
    }
    // A second failure for the threads shows that one retry isn't the limit.
    controls.fail(`GET ${routes[0]}`, 503);
    controls.refuseSockets(false);

    // The pause before the new connection and the pauses between retries add up, hence the long
    // timeout. The checks have to hold together in one round.
    await vi.waitFor(
        () => {
            expect(getThreadCountsInCurrentTeam(ada.getState())?.total_unread_mentions).toBe(4);
            expect(ada.getMessages()[0]).toBe('I did it.');
            expect(makeGetPostIdsForThread()(ada.getState(), root.id)).toHaveLength(5);
            // As if the post had arrived while the user was connected.
            expect(getUnreadChannelIds(ada.getState())).not.toContain(channel_id);
        },
        {timeout: 25_000},
    );
});

it('reads new messages in a channel again that the user marked as unread and then read on another device', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    await connect(ben);
    const post = createPost(chat, user('ada'), {channel_id: ben.channelId, message: 'For later'});
    await ben.until(state => getPost(state, post.id));
    // A channel that the user marked as unread isn't read automatically while it is open. The
    // resync has to lift that mark first.
    await ben.dispatch(setUnreadPost(user('ben').id, post.id));
    ben.dispatch(close(true));
    // Changes the server's record as another device would. `isReadSinceMarked` later recognises it
    // by comparing the states before and after storing, and the mark is removed.
    viewChannel(chat, user('ben'), channel('planning'));
    // Without this post, the reading on the other device would suffice. With it, Ben's app has to
    // read the channel once more.
    createPost(chat, user('ada'), {channel_id: ben.channelId, message: 'While he was away'});
    await connect(ben);
    await ben.until(state => !getUnreadChannelIds(state).includes(ben.channelId));
});

it('loads the users who changed while the app was closed, also if it was open for a moment since', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const gil = user('gil');
    await ada.until(state => getUser(state, gil.id));
    ada.dispatch(close(true));
    updateUser(chat, gil, {nickname: 'Gilly'});
    // Puts a clear distance between Gil's change and the second disconnect, so that a search from
    // the second one would not find the change.
    await sleep(100);
    // Prevents the short connection from loading the missed users before it ends.
    controls.hold('GET /users/:id');
    await connect(ada);
    // This sets a later disconnect time, but `usersMissedSince` was assigned with `||=` and keeps
    // the first one. The next resync therefore still covers Gil's change.
    ada.dispatch(close(true));
    controls.release('GET /users/:id');
    await connect(ada);
    await ada.until(state => getUser(state, gil.id)?.nickname === 'Gilly');
});
