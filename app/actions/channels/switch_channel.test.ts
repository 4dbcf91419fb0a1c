/*
 * Runs the app against a chat server that the tests can also change directly, and checks what
 * opening a channel does to the store and which requests it sends. All tests share one chat, so
 * posts and memberships from one are still there in the next. Routes are held, released or made to
 * fail through the controls, which fixes the order of the answers, and settle or until waits for
 * the app to catch up. A bare call of take discards the updates and requests so far, so that the
 * next call reports only the step under test.
 */
import {expect, it} from 'vitest';
import {saveDraft} from '@/actions/drafts/save_draft';
import {handleEvent} from '@/actions/live/events/handle_event';
import {sendEphemeralPost} from '@/actions/posts/ephemeral_posts';
import {refreshChannelWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {teamChannels} from '@/actions/teams/open_team';
import {getDirectChannelName} from '@/model/channels/channels';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getNewMessages, getUnreadChannelIds, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getPost, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getInt} from '@/store/selectors/settings/preferences';
import {getTeamUnread} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {increasePostVisibility} from '@/unused/actions/load_posts';
import {byName} from '../../../server/chat/by_name';
import {joinChannel, leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {viewChannel} from '../../../server/chat/rules/channels/reading';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {openTeam} from '../../../test/support/open_team';
import {openWindow} from '../../../test/support/test_app';
import {selectChannel} from './channel_view';
import {handleSelectChannel, selectPenultimateChannel} from './switch_channel';

const chat = await startChat();
const {controls} = chat;
const {channel, user} = byName(chat.chat);
controls.changeConfig({FeatureFlagAppsEnabled: 'false'});

async function open(username: string) {
    const app = await openTeam(chat, username);
    return {
        ...app,
        // Waits for the switch and then for the work it leaves running, such as the view request,
        // so that the next step starts from a quiet app.
        async goTo(name: string) {
            await app.dispatch(handleSelectChannel(app.idOf(name)));
            await app.settle();
        },
        getView: () => app.getState().views.channel,
        getPostIds: (name: string) => getPostIdsInChannel(app.getState(), app.idOf(name)) ?? [],
    };
}

function write(username: string, channelId: string, count: number) {
    for (let i = 1; i <= count; i++) {
        createPost(chat.chat, user(username), {channel_id: channelId, message: `Post ${i}`});
    }
}

const VIEW = 'POST /channels/members/me/view';
const POSTS = 'GET /channels/:id/posts';

it('opens a channel in one update, and stores its posts in another', async () => {
    const ada = await open('ada');
    // Tells the store that the live connection is up. Without this, as in the next test, the
    // channel stays unread until its posts are loaded.
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: 1});
    ada.take();
    const planning = ada.idOf('planning');
    // Not awaited, so that the checks below see the state before any answer has arrived.
    const opening = ada.dispatch(handleSelectChannel(planning));

    expect(ada.getUpdates()).toBe(1);
    const {entities, views} = ada.getState();
    expect(entities.channels.currentChannelId).toBe(planning);
    expect(entities.channels.myMembers[planning]).toMatchObject({mention_count: 0, mention_count_root: 0});
    expect(getTeamUnread(ada.getState(), ada.teamId)).toMatchObject({mention_count: 0, msg_count: 0});
    // The mentions are already gone from the membership and the team's counts. The view therefore
    // keeps its own record that there were some, and that 2 messages were new.
    expect(views.channel.keepChannelIdAsUnread).toEqual({id: planning, hadMentions: true});
    expect(views.channel.unreadMessageCount[planning]).toBe(2);

    await opening;
    await ada.settle();
    // One update is the switch checked above, the other stores the posts. The view request causes
    // no third one.
    expect(ada.take()).toEqual({updates: 2, requests: [`${POSTS}?since`, VIEW]});
    // Opening it again, which happens when its team has loaded, keeps the line above the new messages and their number.
    const {lastChannelViewTime, keepChannelIdAsUnread, unreadMessageCount} = ada.getView();
    await ada.goTo('planning');
    expect(ada.getView()).toMatchObject({lastChannelViewTime, keepChannelIdAsUnread, unreadMessageCount});
    ada.take();
    // An unknown id counts as a success, but changes nothing and sends nothing.
    expect(await ada.dispatch(handleSelectChannel('unknown'))).toEqual({data: true});
    expect(ada.take()).toEqual({updates: 0, requests: []});
});

it('reads a channel that opens while the app connects only when its posts are loaded', async () => {
    const {id} = channel('planning');
    write('ben', id, 1);
    const ada = await open('ada');
    ada.dispatch(handleSelectChannel(id));
    // The switch itself is done here, but its posts are still loading, so the user can't have seen
    // Ben's message yet.
    expect(getUnreadChannelIds(ada.getState())).toContain(id);
    await ada.settle();
    expect(getUnreadChannelIds(ada.getState())).not.toContain(id);
});

it('counts new posts in a channel that opens before the app knows of them', async () => {
    const last = await open('ada');
    const planning = last.idOf('planning');
    await last.goTo('planning');
    await last.goTo('off-topic');
    write('ben', planning, 3);
    // The new window starts from what the last one stored. It knows the channel but not the three
    // posts written since, so the count of 3 has to come from what it loads after opening.
    const ada = await openWindow(chat.url, last);
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: 1});
    ada.dispatch(handleSelectChannel(planning));
    await ada.until(state => getNewMessages(state, planning).count === 3);
});

it('keeps a conversation in the sidebar that the user has opened, also if its last message is old', async () => {
    const ada = await open('ada');
    const id = ada.idOf(getDirectChannelName(user('ada').id, user('ben').id));
    await ada.dispatch(handleSelectChannel(id));
    // A saved view time is a time in milliseconds, so anything above 0 shows that the visit was
    // recorded.
    expect(getInt(ada.getState(), 'channel_approximate_view_time', id)).toBeGreaterThan(0);
});

it('keeps the line above new messages after a restart, and adds later ones to their number', async () => {
    const {id} = channel('planning');
    write('ben', id, 2);
    const last = await open('ada');
    await last.goTo('planning');
    const {viewedAt, count} = getNewMessages(last.getState(), id);
    write('ben', id, 1);
    const ada = await openWindow(chat.url, last);
    // Loading the team opens the stored channel again, which must not move the line to the time of
    // this visit.
    await ada.dispatch(teamChannels(last.teamId).run);
    await ada.until(state => !getUnreadChannelIds(state).includes(id));
    // The first window had already read the channel. Still, the line stays where it was, and the
    // post written between the two windows adds one to the number.
    expect(getNewMessages(ada.getState(), id)).toEqual({viewedAt, count: count + 1});
});

it('loads a long channel page by page, and only what changed when it is opened again', async () => {
    const ben = await open('ben');
    ben.client.environment.now = () => Date.now() + 3_600_000;
    const books = ben.idOf('books');
    write('ben', books, 70);
    await ben.goTo('books');
    // At least 70 posts exist, but the first load brings one page of 60.
    expect(ben.getPostIds('books')).toHaveLength(60);
    // The clock of this device is an hour ahead, which must not affect the time of the load.
    expect(ben.getView().lastGetPosts[books]).toBeLessThan(Date.now());
    await ben.goTo('off-topic');
    write('ada', books, 1);
    ben.take();
    await ben.goTo('books');
    // The second visit asks only for what changed since the last load. Ada's post makes it 60 + 1
    // = 61, and the older posts are still left to load.
    expect(ben.take().requests).toEqual([`${POSTS}?since`, VIEW]);
    expect(ben.getPostIds('books')).toHaveLength(61);
    expect(ben.getView().loadMorePostsVisible).toBe(true);

    // The ids run from the newest post to the oldest, so the last one is where the next page
    // begins.
    const oldest = ben.getPostIds('books').at(-1);
    const loads = [oldest, oldest, `${user('ben').id}:1`, undefined].map(id =>
        ben.dispatch(increasePostVisibility(books, id)),
    );
    // Only one of the four calls sends a request. The first gets false, as no older posts are left
    // after its page. The same call while that one is running, the one with an id that belongs to
    // no loaded post, and the one without an id give true.
    expect((await Promise.all(loads)).map(({data}) => data)).toEqual([false, true, true, true]);
    expect(ben.take()).toEqual({updates: 2, requests: [POSTS]});
    expect(ben.getView()).toMatchObject({loadMorePostsVisible: false, loadingPosts: {[books]: false}});

    await ben.goTo('off-topic');
    ben.dispatch(handleSelectChannel(books));
    // Checked without waiting for the load: coming back must not offer older posts again when all
    // of them are in the store.
    expect(ben.getView().loadMorePostsVisible).toBe(false);
});

it('tries four times to load the posts, then shows the retry bar, and reads the channel when they are loaded', async () => {
    const {id} = channel('off-topic');
    const route = `GET /channels/${id}/posts`;
    write('ben', id, 1);
    // The start already tries once to load the posts of unread channels.
    controls.fail(route, 500, 1 + 4);
    const ada = await open('ada');
    await ada.goTo('off-topic');
    // The try made at the start isn't in this list. No view request follows the four failures
    // either, so the channel stays unread.
    expect(ada.take().requests).toEqual([POSTS, POSTS, POSTS, POSTS]);
    expect(ada.getView().retryFailed).toBe(true);
    expect(getUnreadChannelIds(ada.getState())).toContain(id);

    // Three failures leave the fourth try to succeed, which hides the bar and lets the channel be
    // read.
    controls.fail(route, 500, 3);
    await ada.dispatch(refreshChannelWithRetry(id));
    expect(ada.getView().retryFailed).toBe(false);
    expect(ada.getPostIds('off-topic')).not.toEqual([]);
    expect(getUnreadChannelIds(ada.getState())).not.toContain(id);
});

it('keeps the result of a load out of the view of another channel', async () => {
    const ada = await open('ada');
    const [planning, offTopic] = ['planning', 'off-topic'].map(name => `GET /channels/${ada.idOf(name)}/posts`);
    // Fills a whole page of 60, so that planning would offer older posts if its result reached the
    // view.
    write('ben', ada.idOf('planning'), 60);
    await ada.goTo('off-topic');
    // The answer for planning is held back while the user moves on to off-topic, where all four
    // tries fail. The retry bar then belongs to off-topic.
    controls.hold(planning ?? '');
    ada.dispatch(handleSelectChannel(ada.idOf('planning')));
    controls.fail(offTopic ?? '', 500, 4);
    ada.dispatch(handleSelectChannel(ada.idOf('off-topic')));
    await ada.until(({views}) => views.channel.retryFailed);

    controls.release(planning ?? '');
    await ada.settle();
    // The late answer and this refresh both succeed, but for planning. Its posts are stored, while
    // the retry bar of off-topic stays and no older posts are offered there.
    await ada.dispatch(refreshChannelWithRetry(ada.idOf('planning')));
    expect(ada.getPostIds('planning').length).toBeGreaterThan(59);
    expect(ada.getView()).toMatchObject({retryFailed: true, loadMorePostsVisible: false});
});

it('keeps a post that arrives before the others are loaded', async () => {
    const ben = await open('ben');
    const budget = ben.idOf('budget');
    const route = `GET /channels/${budget}/posts`;
    controls.hold(route);
    ben.dispatch(handleSelectChannel(budget));
    // Goes to the current channel, whose list of posts is still empty because the route is held.
    await ben.dispatch(sendEphemeralPost('Only you see this.'));
    controls.release(route);
    await ben.settle();
    const [latest = '', ...others] = ben.getPostIds('budget');
    expect(getPost(ben.getState(), latest)?.message).toBe('Only you see this.');
    // The newest post comes first. Other ids after it show that the early post neither got lost in
    // the load nor made the app take the channel for loaded.
    expect(others).not.toEqual([]);
});

it('keeps a channel unread that the user marked as unread until it is opened again', async () => {
    const ada = await open('ada');
    await ada.goTo('planning');
    const planning = ada.idOf('planning');
    ada.dispatch({type: 'ADD_MANUALLY_UNREAD', data: {channelId: planning}});
    const members = chat.chat.db.channelMembers.get(planning);
    const stored = getMyChannelMember(ada.getState(), planning);
    // A copy, because a record changed in place would still equal itself in the check below.
    const served = {...members?.get(stored?.user_id ?? '')};

    await ada.goTo('off-topic');
    // The same object, not just an equal one: leaving a marked channel must not write to the
    // membership in the store, nor to the one on the server.
    expect(getMyChannelMember(ada.getState(), planning)).toBe(stored);
    expect(members?.get(stored?.user_id ?? '')).toEqual(served);
    // Opening a thread in the channel keeps the mark. Only opening the channel itself, as in the
    // next step, removes it.
    await ada.dispatch(handleSelectChannel(planning, {opensThread: true}));
    expect(isManuallyUnread(ada.getState(), planning)).toBe(true);
    await ada.goTo('planning');
    expect(isManuallyUnread(ada.getState(), planning)).toBe(false);

    // This time the channel is already the current one when it is marked, and opening it again
    // removes the mark as well.
    ada.dispatch({type: 'ADD_MANUALLY_UNREAD', data: {channelId: planning}});
    await ada.goTo('planning');
    expect(isManuallyUnread(ada.getState(), planning)).toBe(false);
});

/** Starts the app with a stored channel, which is opened again when its team has loaded. */
async function startIn(name: string, isMarked = false) {
    const {channelId, teamId, ...last} = await enterChannel(await chat.signIn('ada'), name);
    const member = getMyChannelMember(last.getState(), channelId);
    last.dispatch(selectChannel(channelId, {channel: channel(name), member, teamId}));
    if (isMarked) {
        last.dispatch({type: 'ADD_MANUALLY_UNREAD', data: {channelId}});
    }
    const ada = await openWindow(chat.url, last);
    // The window has the stored channel as its current one before the team is loaded.
    expect(getCurrentChannelId(ada.getState())).toBe(channelId);
    const members = 'GET /users/:id/teams/:id/channels/members';
    // Holding the memberships stops the team's load halfway, so that a test can act before it
    // calls finishLoading.
    controls.hold(members);
    const loading = ada.dispatch(teamChannels(teamId).run);
    const finishLoading = () => {
        controls.release(members);
        // Awaiting finishLoading thus waits for the whole load, not just for the release.
        return loading;
    };
    return {...ada, channelId, teamId, finishLoading};
}

it('tells a user with a draft that the last open channel is lost', async () => {
    const ada = await startIn('budget');
    ada.dispatch(saveDraft(ada, 'Only for you'));
    // Her membership ends on the server before the answer is let through, so the answer lacks the
    // channel that the app has open.
    leaveChannel(chat.chat, user('ada'), channel('budget'), user('ben'));
    await ada.finishLoading();
    expect(ada.told).toMatchObject([{values: {channelName: 'Budget'}}]);
    // Later tests enter budget as Ada in the same chat.
    joinChannel(chat.chat, user('ada'), channel('budget'));
});

it.each([
    ['before the start', true],
    ['before its team was loaded', false],
])('keeps the channel of the start unread that the user marked as unread %s', async (_, isMarked) => {
    // Makes sure that there is something new in the channel, for the count at the end.
    write('ben', channel('planning').id, 1);
    const ada = await startIn('planning', isMarked);
    if (!isMarked) {
        ada.dispatch({type: 'ADD_MANUALLY_UNREAD', data: {channelId: ada.channelId}});
    }
    await ada.finishLoading();
    // A second load of the team opens the channel again, and must not remove the mark either.
    await ada.dispatch(teamChannels(ada.teamId).run);
    expect(getCurrentChannelId(ada.getState())).toBe(ada.channelId);
    expect(isManuallyUnread(ada.getState(), ada.channelId)).toBe(true);
    expect(getNewMessages(ada.getState(), ada.channelId).count).toBeGreaterThan(0);
});

it('opens a stored channel that the user marked as unread, and read on another device since', async () => {
    const ada = await startIn('planning', true);
    // Changes the server only. The app learns from the loaded membership that the channel was read
    // after it was marked, and this outweighs the stored mark.
    viewChannel(chat.chat, user('ada'), channel('planning'));
    await ada.finishLoading();
    expect(isManuallyUnread(ada.getState(), ada.channelId)).toBe(false);
});

it('keeps the line above all new messages if another one arrives before the team is loaded', async () => {
    const ada = await startIn('planning');
    const getViewTime = () => ada.getState().views.channel.lastChannelViewTime[ada.channelId];
    // Taken from the server before the new post, as the time where the line has to stay.
    const viewedAt = chat.chat.db.channelMembers.get(ada.channelId)?.get(user('ada').id)?.last_viewed_at;
    await connect(ada);
    const post = createPost(chat.chat, user('ben'), {channel_id: ada.channelId, message: 'Good morning'});
    // The post has to be in the store before the team's load goes on, or the test would miss the
    // case it is about.
    await ada.until(state => getPost(state, post.id));
    await ada.finishLoading();
    // The line still marks the last reading before the start, so it is above the older new
    // messages as well as this one.
    expect(getViewTime()).toBe(viewedAt);
    await ada.until(state => !getUnreadChannelIds(state).includes(ada.channelId));
});

it('keeps a channel unread behind the threads screen when its team is loaded again', async () => {
    const ada = await open('ada');
    await ada.goTo('planning');
    ada.dispatch({type: 'VIEWING_GLOBAL_THREADS_SCREEN'});
    write('ben', ada.idOf('planning'), 1);
    await ada.dispatch(teamChannels(ada.teamId).run);
    // The current channel is still planning, but the threads screen covers it, so loading the team
    // must not count Ben's post as read.
    expect(getUnreadChannelIds(ada.getState())).toContain(ada.idOf('planning'));
});

it('goes back to the previous channel, unless it is archived', async () => {
    const ada = await open('ada');
    await ada.goTo('planning');
    await ada.goTo('off-topic');
    await ada.dispatch(selectPenultimateChannel(ada.teamId));
    expect(ada.getPlace()).toBe('alpha/planning');
    // After the step back, off-topic is the previous channel. Since it is archived now, the app
    // goes to town-square instead.
    ada.dispatch({type: 'RECEIVED_CHANNEL_DELETED', data: {id: ada.idOf('off-topic'), deleteAt: 1}});
    await ada.dispatch(selectPenultimateChannel(ada.teamId));
    expect(ada.getPlace()).toBe('alpha/town-square');
});

it.each([
    ['behind the form for its header', false],
    ['behind the threads screen, which stays open', true],
])('leaves a channel that somebody archives, and tells the user unless they have left it, %s', async (_, isViewing) => {
    controls.changeConfig({ExperimentalViewArchivedChannels: 'false'});
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    ada.dispatch(isViewing ? {type: 'VIEWING_GLOBAL_THREADS_SCREEN'} : {type: 'SET_CHANNEL_COVERED', data: true});
    const townSquare = channel('town-square').id;
    const data = {channel_id: ada.channelId, delete_at: 1};
    // Handed straight to the event handler, so budget is archived for this app but not in the
    // shared chat.
    await ada.dispatch(handleEvent({event: 'channel_deleted', data, broadcast: {team_id: ada.teamId}}));
    expect(getCurrentChannelId(ada.getState())).toBe(townSquare);
    expect(getViewingGlobalThreads(ada.getState())).toBe(isViewing);
    // The posts of town-square are loaded even though something covers the channel.
    await ada.until(state => getPostIdsInChannel(state, townSquare)?.length);
    // On the threads screen the user has already left the channel, so only the one behind the form
    // is told.
    expect(ada.told).toHaveLength(isViewing ? 0 : 1);
});
