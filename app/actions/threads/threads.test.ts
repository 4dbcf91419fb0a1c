/*
 * Runs the thread actions in client stores against one simulated chat server and checks the stored
 * threads, the unread counts and the requests sent. A test writes either through a second
 * signed-in client or directly into the server's data, which stands for another device or a lost
 * event. Server data outlives a test while each sign-in starts a new client, so many checks
 * compare with a count taken before, and others create their own threads. Actions that start a
 * load without awaiting it are checked by polling or after the traffic has settled.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {getPostThread} from '@/actions/posts/loading/load_posts';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {selectPost} from '@/actions/posts/select_post';
import {createPost} from '@/actions/posts/send_post';
import {selectTeam} from '@/actions/teams/switch_team';
import {PostListLocations} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getUnreads} from '@/store/selectors/channels/unread_counts';
import {
    getThread as getStoredThread,
    getThreadCountsInCurrentTeam,
    getThreadLastViewedAt,
    getThreadOrderInCurrentTeam,
    getUnreadThreadOrderInCurrentTeam,
} from '@/store/selectors/threads';
import {getUser} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {joinChannel} from '../../../server/chat/rules/channels/channel_members';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {createPost as createServerPost, deletePost} from '../../../server/chat/rules/posts/posts';
import {followThread, readAllThreads, readThread} from '../../../server/chat/rules/threads/threads';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {watchTraffic} from '../../../test/support/traffic';
import {handleFollowChanged, setThreadFollow} from './follow_thread';
import {getThread} from './load_thread';
import {completeUnreadThreads, getThreads, refreshThreads, refreshThreadsOfAllTeams} from './load_threads';
import {markAllThreadsInTeamRead, markThreadRead, updateThreadRead} from './read_thread';
import {handleViewingGlobalThreadsUnreads} from './threads_screen';

const chat = await startChat();
// Must come before the first sign-in. Without collapsed threads, `refreshThreads`,
// `recountThreads` and `completeUnreadThreads` return without a request.
chat.controls.changeConfig({CollapsedThreads: 'always_on'});
/**
 * Several tests take Ada's id from the author of this post, so the server's initial data must have
 * it as hers, in the channel that they enter.
 */
const ROOT = 'Shall we meet on Monday?';

it('loads, reads and unfollows a thread', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const {id, user_id: adaId} = ada.find(ROOT);
    // The mention makes each reply count twice: as an unread reply of the thread and as an unread
    // mention of the team.
    const answer = (message: string) =>
        ben.dispatch(createPost({channel_id: ben.channelId, root_id: id, message: `@ada ${message}`}));
    // Gives the unread replies of this one thread, then the unread threads and the unread mentions
    // of the whole team.
    const look = () => {
        const {total_unread_threads, total_unread_mentions} = getThreadCountsInCurrentTeam(ada.getState()) ?? {};
        return [getStoredThread(ada.getState(), id)?.unread_replies, total_unread_threads, total_unread_mentions];
    };
    await answer('Monday?');
    // With collapsed threads, a reply stays out of the channel's own messages, even for its
    // author.
    expect(ben.getMessages()).not.toContain('@ada Monday?');
    await ada.dispatch(getThreads(adaId, ada.teamId, {unread: false}));
    expect(getThreadOrderInCurrentTeam(ada.getState())).toEqual([id]);
    expect(look()).toEqual([1, 1, 1]);

    // The thread was already counted with 1 reply and 1 mention, so `getThread` passes these as
    // the previous numbers and 2 and 2 as the new ones. Mentions rise by 2 - 1, while the number
    // of unread threads stays 1.
    await answer('Or Tuesday?');
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    expect(look()).toEqual([2, 1, 2]);

    // Nothing else changes the threads during the request, so the store is cleared without a load.
    // The load after it shows that the server has marked them as read too.
    await ada.dispatch(markAllThreadsInTeamRead(adaId, ada.teamId));
    expect(look()).toEqual([0, 0, 0]);
    await ada.dispatch(getThreads(adaId, ada.teamId));
    expect(look()).toEqual([0, 0, 0]);

    await ada.dispatch(setThreadFollow(adaId, id, false));
    expect(getThreadOrderInCurrentTeam(ada.getState())).toEqual([]);
    // Only a full first page with `unread: false` sets `removeOldThreads`. That is why the raw
    // list of the team is compared after this load and not right after the unfollowing.
    await ada.dispatch(getThreads(adaId, ada.teamId, {unread: false}));
    expect(ada.getState().entities.threads.threadsInTeam[ada.teamId]).toEqual([]);
});

it('marks a post in a thread as unread, unless the server refuses', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {id, user_id: adaId, create_at: time} = ada.find(ROOT);
    // Starts from an unfollowed thread, so that `true` further down can only come from marking the
    // post as unread.
    await ada.dispatch(setThreadFollow(adaId, id, false));
    const describe = () => [
        getStoredThread(ada.getState(), id)?.is_following,
        getThreadLastViewedAt(ada.getState(), id),
    ];
    const before = describe();
    // The refused request must leave both the follow state and the line of new replies as they
    // were. The failure is used up by this call, as the same one succeeds next.
    chat.controls.fail('PUT /users/:id/teams/:team/threads/:thread/read/:time');
    expect((await ada.dispatch(setUnreadPost(adaId, id, PostListLocations.THREAD))).error).toBeTruthy();
    expect(describe()).toEqual(before);

    await ada.dispatch(setUnreadPost(adaId, id, PostListLocations.THREAD));
    // The line lies 1 ms before the root post, so the root itself and all replies count as new.
    // Marking as unread also follows the thread again.
    expect(describe()).toEqual([true, time - 1]);
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    // The number depends on the replies that earlier tests have left on the server, so only its
    // sign is checked.
    expect(getStoredThread(ada.getState(), id)?.unread_replies).toBeGreaterThan(0);
    // `updateThreadRead` sends the time but changes nothing in the store, so the thread has to be
    // loaded to see the effect.
    await ada.dispatch(updateThreadRead(adaId, id, Date.now()));
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    expect(getStoredThread(ada.getState(), id)?.unread_replies).toBe(0);
});

it('counts each unread thread once', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const {id, user_id: adaId} = ada.find(ROOT);
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Who has the key?'}));
    const {id: other} = ada.find('Who has the key?');
    // Two replies go to the first thread and the last one to the other, which puts the other
    // thread on top of a list ordered by latest reply.
    for (const root_id of [id, id, other]) {
        await ben.dispatch(createPost({channel_id: ben.channelId, root_id, message: '@ada'}));
    }
    const count = () => getThreadCountsInCurrentTeam(ada.getState())?.total_unread_threads;
    // A page of one thread lists only `other`, but the counts that come with it cover the whole
    // team, hence 2.
    await ada.dispatch(getThreads(adaId, ada.teamId, {perPage: 1, unread: false}));
    expect([getThreadOrderInCurrentTeam(ada.getState()), count()]).toEqual([[other], 2]);
    // The unlisted thread is new to the client, so its arrival first adds it to the counts, though
    // the 2 already included it. As it has more than one reply, `recountThreads` runs and corrects
    // the number. That load is not awaited, hence the polling.
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    await expect.poll(count).toBe(2);

    // Unfollowing changes the stored threads while the list loads, so `getThreads` takes the
    // answer as stale and requests it again. Storing the first answer could bring the thread back
    // into the list and the counts.
    meanwhile(ada, () => ada.dispatch(setThreadFollow(adaId, id, false)));
    await ada.dispatch(getThreads(adaId, ada.teamId, {unread: false}));
    expect([getThreadOrderInCurrentTeam(ada.getState()), count()]).toEqual([[other], 1]);
});

it('counts a thread that was removed from the list and returns', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Any plans?'}));
    const {id, user_id: adaId} = ada.find('Any plans?');
    const answer = (message: string) =>
        ben.dispatch(createPost({channel_id: ben.channelId, root_id: id, message: `@ada ${message}`}));
    const load = () => ada.dispatch(getThreads(adaId, ada.teamId, {unread: false}));
    const count = () => getThreadCountsInCurrentTeam(ada.getState())?.total_unread_mentions;
    await load();
    const before = count() ?? 0;
    await answer('None');
    await load();
    // Threads without replies are never listed, so deleting them on the server takes the thread
    // off the list at the next load.
    for (const reply of chat.chat.db.replies.get(id) ?? []) {
        deletePost(chat.chat, reply);
    }
    await load();
    await answer('Some');
    // The list no longer has the thread, so `getCountedThread` returns null whatever the store
    // still knows of it. The previous mentions are then 0 and the count grows by 1 - 0. Using the
    // numbers of an old copy with one mention would give 1 - 1 and miss the new one.
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    expect(count()).toBe(before + 1);
});

it('marks a thread as read when requests fail, and counts a reply that arrives after all were read', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    // Events have to reach this client, because the test waits for new replies without loading
    // them.
    await connect(ada);
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Who is here?'}));
    const {id, user_id: adaId} = ada.find('Who is here?');
    const answer = () => ben.dispatch(createPost({channel_id: ben.channelId, root_id: id, message: 'Me'}));
    const getUnread = () => getStoredThread(ada.getState(), id)?.unread_replies;
    await answer();
    await expect.poll(getUnread).toBe(1);
    // While the thread is open, a retry of the first request after the second one would mark the new reply as unread.
    ada.dispatch(selectPost(id));
    chat.controls.fail('PUT /users/:id/teams/:team/threads/:thread/read/:time', 503, 2);
    // Not awaited, so that the next reply arrives while this call is still retrying. The changed
    // time of the last reply makes `isStillRead` false, which ends the retries.
    const first = ada.dispatch(markThreadRead(id));
    await answer();
    await expect.poll(getUnread).toBe(2);
    await ada.dispatch(markThreadRead(id));
    // Waits for the first call to end, so that none of its requests can reach the server after the
    // check below.
    await first;
    await ada.dispatch(getThread(adaId, ada.teamId, id));
    expect(getUnread()).toBe(0);

    // Polling inside the callback makes sure that the event is in the store before the request
    // goes on. `markAllThreadsInTeamRead` then finds other threads than it started with and
    // doesn't clear the counts, which would hide this reply.
    meanwhile(ada, async () => {
        await answer();
        await expect.poll(getUnread).toBe(1);
    });
    await ada.dispatch(markAllThreadsInTeamRead(adaId, ada.teamId));
    expect(getUnread()).toBe(1);
});

it('keeps a later reply read that the user has read on another device while the request failed', async () => {
    const {user, channel} = byName(chat.chat);
    const {id: channel_id, team_id} = channel('planning');
    const root = createServerPost(chat.chat, user('ada'), {channel_id, message: 'Who is there?'});
    const answer = () => createServerPost(chat.chat, user('ben'), {channel_id, root_id: root.id, message: 'Me'});
    answer();
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    // Waits for the requests from opening the channel and loading the thread, so that the failure
    // and the callback below meet the request of `markThreadRead`.
    const {settle} = watchTraffic(ada);
    await ada.dispatch(getThread(user('ada').id, team_id, root.id));
    await settle();
    chat.controls.fail('PUT /users/:id/teams/:team/threads/:thread/read/:time', 503, 1);
    // While the failing request runs, a second reply is written and read up to 1 ms after its
    // creation. The retry loads the thread first and sees that it was read further than its own
    // time, so it sends nothing. Sending the older time again would make the second reply unread.
    meanwhile(ada, () => readThread(chat.chat, user('ada'), team_id, root, answer().create_at + 1), '/read/');
    await ada.dispatch(markThreadRead(root.id));
    const {data} = await ada.dispatch(getThread(user('ada').id, team_id, root.id));
    expect(data?.unread_replies).toBe(0);
});

it('ignores a stale answer', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const {id, user_id: adaId} = ada.find(ROOT);
    const load = () => ada.dispatch(getThread(adaId, ada.teamId, id));
    await load();
    const unread = getStoredThread(ada.getState(), id)?.unread_replies ?? 0;
    // The inner load stores the new reply while the outer one waits for its answer. The outer call
    // then finds another stored thread than before its request and asks again, so an answer
    // without the reply can't overwrite the newer state.
    meanwhile(ada, async () => {
        await ben.dispatch(createPost({channel_id: ben.channelId, root_id: id, message: 'One more thing'}));
        await load();
    });
    await load();
    expect(getStoredThread(ada.getState(), id)?.unread_replies).toBe(unread + 1);

    // Both changes together leave the thread followed, but the stored object is a new one.
    // `setThreadFollow` compares objects, not values, so it takes this as a later choice of the
    // user and doesn't store its own `false`.
    meanwhile(ada, () => {
        ada.dispatch(handleFollowChanged(id, ada.teamId, false));
        ada.dispatch(handleFollowChanged(id, ada.teamId, true));
    });
    await ada.dispatch(setThreadFollow(adaId, id, false));
    expect(getStoredThread(ada.getState(), id)?.is_following).toBe(true);
});

it('notices that the user has unfollowed threads on another device', async () => {
    const {user, channel} = byName(chat.chat);
    const {id: channel_id, team_id} = channel('planning');
    const ben = user('ben');
    const app = await enterChannel(await chat.signIn('ben'), 'planning');
    const write = (root_id?: string) => createServerPost(chat.chat, ben, {channel_id, root_id, message: 'Me'});
    // Without a `root_id`, each call starts a new thread. Only the first two get a reply; the
    // third has to be followed explicitly.
    const [first, second, unanswered] = [write(), write(), write()];
    write(first.id);
    write(second.id);
    const follow = (root: PostRecord, state: boolean) => followThread(chat.chat, ben, team_id, root, state);
    follow(unanswered, true);
    for (const {id} of [first, second, unanswered]) {
        await app.dispatch(getThread(ben.id, team_id, id));
    }
    const areFollowed = () =>
        [first, second, unanswered].map(({id}) => getStoredThread(app.getState(), id)?.is_following);

    // Changes only the server's data. The client learns of it when it loads the posts of the
    // thread.
    follow(first, false);
    await app.dispatch(getPostThread(first.id));
    expect(areFollowed()).toEqual([false, true, true]);
    follow(second, false);
    // The answer has all followed threads, so `getThreads` marks the stored ones that it lacks as
    // unfollowed. It skips those with a `reply_count` of 0, whose absence says nothing.
    await app.dispatch(getThreads(ben.id, team_id, {unread: false}));
    // The list never has threads without replies.
    expect(areFollowed()).toEqual([false, false, true]);
});

it('marks no later reply as read, though the clock of the device is fast', async () => {
    // Taken before the spy replaces it. A mock that called `Date.now()` itself would never return.
    const {now} = Date;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 300_000);
    onTestFinished(() => clock.mockRestore());
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const {id, user_id: adaId} = ada.find(ROOT);
    const answer = () => ben.dispatch(createPost({channel_id: ben.channelId, root_id: id, message: 'Now?'}));
    const countUnread = async () => {
        await ada.dispatch(getThread(adaId, ada.teamId, id));
        return getStoredThread(ada.getState(), id)?.unread_replies;
    };
    await answer();
    // Puts the reply into the store, because `markThreadRead` derives its time from the last reply
    // that is stored.
    await countUnread();
    await ada.dispatch(markThreadRead(id));
    expect(await countUnread()).toBe(0);
    // A reading time 300,000 ms ahead of the server would also cover this reply, and the count
    // would stay 0.
    await answer();
    expect(await countUnread()).toBe(1);
});

it('loads the profile of the user who started a thread', async () => {
    const {user, channel} = byName(chat.chat);
    const {id: channel_id, team_id} = channel('planning');
    const root = createServerPost(chat.chat, user('gil'), {channel_id, message: 'Who has the key?'});
    createServerPost(chat.chat, user('ben'), {channel_id, root_id: root.id, message: '@ada has it.'});
    const ada = await chat.signIn('ada');
    await ada.dispatch(getThreads(user('ada').id, team_id));
    // `getThreads` starts the load of missing profiles without awaiting it, so the profile may
    // come after the list.
    await expect.poll(() => getUser(ada.getState(), user('gil').id)?.username).toBe('gil');
});

it('removes direction marks from the names of the people in a thread', async () => {
    const {user, channel} = byName(chat.chat);
    const {id: channel_id, team_id} = channel('planning');
    const gil = user('gil');
    const {nickname} = gil;
    // The user object belongs to the server that all tests share, so the name is restored even if
    // an expectation fails.
    onTestFinished(() => void Object.assign(gil, {nickname}));
    // U+202E makes the text after it run from right to left, so "lig" would be displayed as "gil".
    gil.nickname = '\u202elig';
    const root = createServerPost(chat.chat, user('ben'), {channel_id, message: 'Where is the key?'});
    createServerPost(chat.chat, gil, {channel_id, root_id: root.id, message: '@ada had it.'});
    const ada = await chat.signIn('ada');
    await ada.dispatch(getThreads(user('ada').id, team_id));
    // No polling here: the answer has the profiles of those who replied, and they are stored
    // together with the threads.
    expect(getUser(ada.getState(), gil.id)?.nickname).toBe('lig');
});

it('keeps an old unread thread in the list of unread ones when the list is loaded again', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {channelId: channel_id, teamId} = ada;
    const {user} = byName(chat.chat);
    // Only thread 0 has a reply from Ben and is unread. The 30 later ones, answered by Ada
    // herself, fill a first page of all threads, so thread 0 would be missing from it.
    const roots = Array.from({length: 31}, (_, index) => {
        const root = createServerPost(chat.chat, user('ada'), {channel_id, message: `Task ${index}`});
        const author = index ? 'ada' : 'ben';
        createServerPost(chat.chat, user(author), {channel_id, root_id: root.id, message: 'Done'});
        return root.id;
    });
    // With the tab of unread threads chosen, `refreshThreads` requests only unread ones. Otherwise
    // it would load the latest threads and drop the old one.
    ada.dispatch(handleViewingGlobalThreadsUnreads());
    await ada.dispatch(getThreads(user('ada').id, teamId));
    expect(getUnreadThreadOrderInCurrentTeam(ada.getState())).toContain(roots[0]);
    await ada.dispatch(refreshThreads());
    expect(getUnreadThreadOrderInCurrentTeam(ada.getState())).toContain(roots[0]);
});

it('counts all mentions in threads while another team is open, without loading older threads', async () => {
    const {user, channel, team} = byName(chat.chat);
    const {id: channel_id, team_id} = channel('planning');
    // Clears what earlier tests have left unread, so that the mentions below are exactly those
    // written here.
    readAllThreads(chat.chat, user('ada'), team_id);
    const writeThreads = (count: number, message: string) =>
        Array.from({length: count}, (_, index) => {
            const root = createServerPost(chat.chat, user('ada'), {channel_id, message: `Plan ${index}`});
            createServerPost(chat.chat, user('ben'), {channel_id, root_id: root.id, message});
            return root;
        });
    // The first page has 30 threads, and the second one has those with mentions.
    writeThreads(200, 'Old');
    const [mentioned] = writeThreads(31, '@ada?');
    writeThreads(30, 'New');
    const ada = await chat.signIn('ada');
    const count = () => getUnreads(ada.getState()).mentionCount;
    // Makes the team of the threads one that is not open. `refreshThreadsOfAllTeams` then loads
    // its unread threads page by page until all mentions are found.
    ada.dispatch(selectTeam(team('beta').id));
    const mentionsInChannels = count();
    const traffic = watchTraffic(ada);
    await ada.dispatch(refreshThreadsOfAllTeams());
    expect(count()).toBe(mentionsInChannels + 31);
    const countPages = () => traffic.take().requests.filter(request => request.includes('/threads')).length;
    // One request is for the open team and two are for the other. Its first page has the 30
    // threads with "New" and no mention, and the second one brings all 31, which equals the
    // server's total and ends the loop.
    expect(countPages()).toBe(1 + 2);

    // She reads one of them on another device.
    readThread(chat.chat, user('ada'), team_id, mentioned as PostRecord, chat.chat.now());
    // The server now reports 30 mentions, and both pages lack the thread that was read.
    // `loadUnreadThreads` sets the mentions of such stored threads to 0; otherwise the badge would
    // stay at 31.
    await ada.dispatch(refreshThreadsOfAllTeams());
    expect(count()).toBe(mentionsInChannels + 30);

    ada.dispatch(selectTeam(team_id));
    // A full first page shortens the stored list to the 30 latest threads, none of which has a
    // mention. After the team is left, the stored mentions are 0 against a total of 30, so
    // `completeUnreadThreads` has to load them again.
    await ada.dispatch(getThreads(user('ada').id, team_id, {unread: false}));
    ada.dispatch(selectTeam(team('beta').id));
    ada.dispatch(completeUnreadThreads(team_id));
    await expect.poll(count).toBe(mentionsInChannels + 30);
    await traffic.settle();
    // Discards the requests recorded so far, so that the last check sees only those of the second
    // call.
    countPages();
    // The stored mentions now match the total and at least one stored thread has unread replies,
    // so nothing is requested.
    ada.dispatch(completeUnreadThreads(team_id));
    await traffic.settle();
    expect(countPages()).toBe(0);
});

it('counts the unread threads after a burst of replies with few requests', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {channelId: channel_id} = ada;
    const {user} = byName(chat.chat);
    const answer = (root_id: string) =>
        createServerPost(chat.chat, user('ben'), {channel_id, root_id, message: 'Any news?'});
    const roots = Array.from({length: 20}, (_, index) => {
        const {id} = createServerPost(chat.chat, user('ada'), {channel_id, message: `Order ${index}`});
        // Gives each thread a reply before the client connects. The burst then brings the second
        // one, and an uncounted thread with more than one reply asks for a recount.
        answer(id);
        return id;
    });
    await connect(ada);
    const {take, settle} = watchTraffic(ada);
    roots.forEach(answer);
    const countUnread = () => getThreadCountsInCurrentTeam(ada.getState())?.total_unread_threads;
    // Other tests may have left more unread threads in this team, so 20 is only the lower limit.
    await expect.poll(countUnread).toBeGreaterThanOrEqual(roots.length);
    await settle();
    // One recount for each of the 20 replies would make at least 20 requests. Sharing the load by
    // its key must keep them below 10.
    expect(take().requests.filter(request => request.includes('/threads')).length).toBeLessThan(roots.length / 2);
});

it('loads the followed threads with few requests after the user was added to many channels', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {user} = byName(chat.chat);
    const channels = Array.from({length: 20}, (_, index) => {
        const name = `project-${index}`;
        return createChannel(chat.chat, user('ben'), {team_id: ada.teamId, type: 'O', name, display_name: name});
    });
    await connect(ada);
    const {take, settle} = watchTraffic(ada);
    // Holds back the answers until all memberships have arrived, so that the events meet a load
    // that is still running and can share the next one.
    chat.controls.hold('GET /users/:id/teams/:team/threads');
    for (const channel of channels) {
        joinChannel(chat.chat, user('ada'), channel, {by: user('ben')});
    }
    await ada.until(state => channels.every(({id}) => getMyChannelMember(state, id)));
    chat.controls.release('GET /users/:id/teams/:team/threads');
    await settle();
    const count = take().requests.filter(request => request.includes('/threads')).length;
    // Without this, the test would also pass if the events caused no load at all.
    expect(count).toBeGreaterThan(0);
    // Without sharing, each channel causes three or more. On a busy machine, fewer events share one.
    expect(count).toBeLessThan(channels.length * 2);
});

it('marks a found reply of another team as unread in its thread, also without the root post', async () => {
    const {user, channel, team} = byName(chat.chat);
    const [adaId, channel_id] = [user('ada').id, channel('planning').id];
    const root = createServerPost(chat.chat, user('ben'), {channel_id, message: 'What is ripe?'});
    const reply = createServerPost(chat.chat, user('ben'), {channel_id, root_id: root.id, message: 'Radishes'});
    const ada = await chat.signIn('ada');
    ada.dispatch(selectTeam(team('beta').id));
    await ada.dispatch(getChannelAndMyMember(channel_id));
    // Stores the reply alone, as a search result would be. The team can't be found through the
    // root post, which the store lacks.
    ada.dispatch({type: 'RECEIVED_POST', data: reply});
    await ada.dispatch(setUnreadPost(adaId, reply.id, PostListLocations.SEARCH));
    // Looks at the server's own record, by root post and user, because the request must have named
    // the thread's team although another one is open.
    expect(chat.chat.db.threads.get(root.id)?.get(adaId)).toMatchObject({
        following: true,
        last_viewed_at: reply.create_at,
    });
});
