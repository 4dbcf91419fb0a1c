/*
 * Follows a message from the moment the user sends it to its final place in the store and on the
 * server, through lost answers, refusals, restarts and other events that arrive meanwhile.
 * `openPlanning` signs in an app and adds the server's own records, so that a test can compare
 * both sides. Tests often leave the promise of `send` pending at first: the post is then in the
 * list under a temporary id, and the test can act before the answer replaces it. Failures come
 * either from the server's `controls`, as an answer with an error, or from the client's
 * environment and `meanwhile`, as a lost request, which the app repeats.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {handleListMoved} from '@/actions/channels/mark_channel_read';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {waitForViewReport} from '@/actions/channels/view_reports';
import {saveDraft} from '@/actions/drafts/save_draft';
import {close} from '@/actions/live/close_connection';
import {init} from '@/actions/live/connection';
import {clearStore} from '@/actions/session/remove_user_data';
import {cleanUpState} from '@/store/cleanup/clean_up_state';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getNewMessages, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {makeGetFilesForPost} from '@/store/selectors/files';
import {getPost, getWrittenPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getDraftForChannel} from '@/store/selectors/views';
import {byName} from '../../../server/chat/by_name';
import {addFile} from '../../../server/chat/rules/files';
import {createPost as createOnServer} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {receivedNewPost, receivedPost} from './action_creators';
import {removePost} from './delete_post';
import {refreshChannelWithRetry} from './loading/load_channel_posts';
import {setUnreadPost} from './mark_post_unread';
import {selectPost} from './select_post';
import {createPost} from './send_post';

const chat = await startChat();
const {db} = chat.chat;
const SEND = 'POST /posts';

// This takes back the spies on `Date.now` and on the client. It does not undo `vi.stubGlobal`, so
// the tests that replace a global end that themselves.
afterEach(() => vi.restoreAllMocks());

/**
 * Signs in one more app for the same user with each call, which lets a test act as a restarted app
 * beside the old one. `user` and `channel` are the records of the server, not copies from the
 * store.
 */
async function openPlanning() {
    const app = await enterChannel(await chat.signIn('ada'), 'planning');
    const {channelId} = app;
    const user = db.users.get(app.getState().entities.users.currentUserId);
    const channel = db.channels.get(channelId);
    if (!user || !channel) {
        throw new Error('The server does not know the user or the channel.');
    }
    return {
        ...app,
        user,
        channel,
        send: (message: string) => app.dispatch(createPost({channel_id: channelId, message})),
        /** The number of posts on the server with this message. */
        count: (message: string) => db.channelPosts.get(channelId)?.filter(post => post.message === message).length,
        // Counts as the store does: with 12 messages in the channel and 9 of them read, 3 are
        // unread. Missing records count as 0.
        getUnread: () => {
            const total = getAllChannels(app.getState())[channelId]?.total_msg_count ?? 0;
            return total - (getMyChannelMember(app.getState(), channelId)?.msg_count ?? 0);
        },
    };
}

it('shows a post at once, replaces it by that of the server, and marks the channel as read', async () => {
    const ada = await openPlanning();
    const before = ada.getMessages();
    expect(ada.getUnread()).toBeGreaterThan(0);
    const sending = ada.send('On my way.');
    // The request has not been answered here, so this is the pending post. The list begins with
    // the newest message.
    expect(ada.getMessages()).toEqual(['On my way.', ...before]);
    expect(await sending).toEqual({data: true});
    expect(ada.getMessages()).toEqual(['On my way.', ...before]);
    // By now the stored post has the id from the server. The equal list above shows that it took
    // the place of the pending one instead of joining it.
    expect(db.posts.has(ada.find('On my way.').id)).toBe(true);
    expect(ada.getUnread()).toBe(0);
});

it('lists a post that is written before its channel is loaded, also when it is sent', async () => {
    const ada = await openPlanning();
    const {id} = byName(chat.chat).channel('budget');
    const list = () =>
        getWrittenPostIdsInChannel(ada.getState(), id).map(postId => getPost(ada.getState(), postId)?.message);
    // An old post can still be stored because of its thread.
    const own = {id: 'own', channel_id: id, pending_post_id: `${ada.user.id}:1`, create_at: 1};
    // This post looks like one that the user has sent, but belongs to a part of the channel that
    // is not loaded. The list must leave it out both before and after the sending.
    ada.dispatch(receivedPost({...ada.find('Monday is fine.'), ...own}));
    const sending = ada.dispatch(createPost({channel_id: id, message: 'Is there any left?'}));
    expect(list()).toEqual(['Is there any left?']);
    expect(await sending).toEqual({data: true});
    expect(list()).toEqual(['Is there any left?']);
});

it('keeps a channel unread that the user has marked as unread while a post was sent', async () => {
    const ada = await openPlanning();
    // The last entry is the oldest message in the list, so marking it makes the whole list unread.
    const {id, create_at: time} = ada.find(ada.getMessages().at(-1) ?? '');
    chat.controls.hold(SEND);
    const sending = ada.send('Noted.');
    // Lets the request start first, so that the marking really falls into the time while the post
    // is on its way.
    await new Promise(resolve => setTimeout(resolve));
    const marking = ada.dispatch(setUnreadPost(ada.user.id, id));
    chat.controls.release(SEND);
    await Promise.all([sending, marking]);
    // The view time must stay before the oldest message. If the sent post had moved it forward,
    // the user's mark would be lost.
    expect(db.channelMembers.get(ada.channelId)?.get(ada.user.id)?.last_viewed_at).toBeLessThan(time);
    expect(ada.getUnread()).toBeGreaterThan(0);
    expect(isManuallyUnread(ada.getState(), ada.channelId)).toBe(true);
    expect(ada.getState().views.channel.lastChannelViewTime[ada.channelId]).toBeLessThan(time);

    // The mark protects the channel only from the post that was already under way. One written
    // afterwards reads the channel as usual.
    await ada.send('Done.');
    expect(ada.getUnread()).toBe(0);
});

it('removes the line above the new messages when the user writes one, but only once they have seen it', async () => {
    const ada = await openPlanning();
    createOnServer(chat.chat, byName(chat.chat).user('ben'), {channel_id: ada.channelId, message: 'Are you there?'});
    // This app has no live connection, so it learns of the message only by loading the channel.
    await ada.dispatch(refreshChannelWithRetry(ada.channelId));
    const {viewedAt, count} = getNewMessages(ada.getState(), ada.channelId);
    expect(count).toBeGreaterThan(0);
    await ada.send('Wait a moment.');
    // The user has not yet seen the line, so writing alone must keep both its place and its count.
    expect(getNewMessages(ada.getState(), ada.channelId)).toEqual({viewedAt, count});
    ada.dispatch(handleListMoved(ada.channelId, {isAtEnd: true, isLineSeen: true}));
    // Seeing the line clears only the count. The line itself stays where it is until the next own
    // message, which sets the time to 0.
    expect(getNewMessages(ada.getState(), ada.channelId)).toEqual({viewedAt, count: 0});
    await ada.send('Now I know.');
    expect(getNewMessages(ada.getState(), ada.channelId)).toEqual({viewedAt: 0, count: 0});
});

it.each([
    ['keeps no events', 'false'],
    ['sends the missed events', 'true'],
])('shows messages as new that arrived while the user wrote one offline, if the server %s', async (_, isReliable) => {
    chat.controls.changeConfig({EnableReliableWebSockets: isReliable});
    // The apps of earlier tests would read the posts.
    chat.controls.endSessions('ada');
    const ada = await openPlanning();
    await connect(ada);
    await ada.send('The train leaves.');
    ada.dispatch(handleListMoved(ada.channelId, {isAtEnd: true, isLineSeen: true}));
    // The report must be finished before the connection closes. A report still under way could
    // count the messages written next as read.
    await waitForViewReport(ada.services, ada.channelId);
    ada.dispatch(close(true));
    const ben = byName(chat.chat).user('ben');
    const write = (message: string) => createOnServer(chat.chat, ben, {channel_id: ada.channelId, message});
    const first = write('@ada wait!');
    // Only the live connection is closed, so the post still reaches the server. The server then
    // counts the message before it as read, although the app has not shown it.
    await ada.send('What a long tunnel.');
    const last = write('Too late.');
    ada.dispatch(init());
    await ada.until(state => getPost(state, last.id));
    // Two messages are from the other user. The own one between them does not count.
    await ada.until(state => getNewMessages(state, ada.channelId).count === 2);
    // The line belongs above the first missed message, not just above the one written after the
    // answer.
    expect(getNewMessages(ada.getState(), ada.channelId).viewedAt).toBeLessThan(first.create_at);
});

it('keeps a failed post with its files, and sends it again', async () => {
    const ada = await openPlanning();
    const plan = addFile(chat.chat, ada.user, ada.channel, {name: 'plan.txt', content: new Uint8Array(3)});
    // An answer with an error is not a lost request, so the app does not repeat it but marks the
    // post as failed.
    chat.controls.fail(SEND, 503);
    expect(await ada.dispatch(createPost({channel_id: ada.channelId, message: 'The plan'}, [plan]))).toEqual({
        data: false,
    });
    const failed = ada.find('The plan');
    expect(failed.failed).toBe(true);
    await ada.send('Later');
    const places: string[][] = [];
    const note = () => places.push(ada.getMessages().slice(0, 2));
    note();
    // Notes the top of the list at each change of the store, so that even a short jump of the post
    // to another place would show.
    ada.subscribe(note);
    // Both attempts wait in the same queue. The second finds the post among those that have
    // arrived, and returns it without another request.
    const tries = [ada.dispatch(createPost(failed)), ada.dispatch(createPost(failed))];
    expect(await Promise.all(tries)).toEqual([{data: true}, {data: true}]);
    expect(ada.count('The plan')).toBe(1);
    // The post was the last one of the channel all the time.
    expect(new Set(places.map(String))).toEqual(new Set(['The plan,Later']));
    const {id, failed: stillFailed} = ada.find('The plan');
    expect(stillFailed).toBeFalsy();
    expect(db.posts.get(id)?.file_ids).toEqual([plan.id]);
    expect(ada.getState().entities.files.fileIdsByPostId.get(id)).toEqual([plan.id]);
});

it('stores the files of a post in the order that the author chose, not in that of the uploads', async () => {
    const ada = await openPlanning();
    const upload = (name: string) => addFile(chat.chat, ada.user, ada.channel, {name, content: new Uint8Array(3)});
    // The upload order and the times both speak for `b.txt`: it was uploaded first, and the other
    // file is dated one second ahead. Only the order given to `createPost` puts `a.txt` first.
    const [second, first] = [upload('b.txt'), {...upload('a.txt'), create_at: Date.now() + 1000}];
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'In order'}, [first, second]));
    const {id} = ada.find('In order');
    const files = makeGetFilesForPost()(ada.getState(), id);
    expect(files).toMatchObject([
        {name: 'a.txt', post_id: id},
        {name: 'b.txt', post_id: id},
    ]);
});

it('keeps the files of a post if the answer of the server has only their ids', async () => {
    const ada = await openPlanning();
    const plan = addFile(chat.chat, ada.user, ada.channel, {name: 'plan.txt', content: new Uint8Array(3)});
    const {createPost: send} = ada.client;
    // The real request still runs, and only its answer loses the details of the files. The app
    // must then fall back on what it knew when the user sent the post.
    vi.spyOn(ada.client, 'createPost').mockImplementation(async post => ({...(await send(post)), metadata: undefined}));
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Only ids'}, [plan]));
    expect(makeGetFilesForPost()(ada.getState(), ada.find('Only ids').id)).toMatchObject([{name: 'plan.txt'}]);
});

it('marks a pending post as failed after a restart, and does not send it twice', async () => {
    const ada = await openPlanning();
    await ada.dispatch(handleSelectChannel(ada.channelId));
    chat.controls.hold(SEND);
    ada.send('On its way');
    const stored = cleanUpState(ada.getState());

    const restarted = await openPlanning();
    // Loads what the first app had stored while its request was held. Nothing in the new session
    // waits for that answer, so the post has to count as failed to be sent again.
    restarted.dispatch({type: 'offline_store_purge', data: stored});
    const post = restarted.find('On its way');
    expect(post.failed).toBe(true);
    chat.controls.release(SEND);
    // The first request has been released, so the server gets the same post twice. It recognises
    // the second one by its temporary id.
    await restarted.dispatch(createPost(post));
    expect(restarted.count('On its way')).toBe(1);
    expect(restarted.getMessages().filter(message => message === 'On its way')).toHaveLength(1);
    expect(restarted.find('On its way').failed).toBeFalsy();
});

it.each<[string, unknown]>([
    ['api.post.create_post.root_id.app_error', {text: 'threads.deleted'}],
    ['api.post.create_post.town_square_read_only', {text: 'mobile.create_post.read_only'}],
])('returns a post that the server will never accept to the composer: %s', async (id, reason) => {
    const ada = await openPlanning();
    const {channelId} = ada;
    const before = ada.getMessages();
    const plan = addFile(chat.chat, ada.user, ada.channel, {name: 'plan.txt', content: new Uint8Array(3)});
    chat.controls.fail(SEND, 400, 1, id);
    const sending = ada.dispatch(createPost({channel_id: channelId, message: 'No use'}, [plan]));
    expect(ada.getMessages()).toEqual(['No use', ...before]);
    // The user goes on writing before the refusal arrives. The returned text must go in front of
    // this draft, not replace it.
    ada.dispatch(saveDraft({channelId}, 'And another thing'));
    await sending;
    expect(ada.getMessages()).toEqual(before);
    expect(ada.getState().requests.posts.createPost.error).toMatchObject({server_error_id: id});
    const {draft, files} = getDraftForChannel(ada.getState(), channelId);
    expect([draft, files?.map(({name}) => name)]).toEqual(['No use\nAnd another thing', ['plan.txt']]);
    expect(ada.told).toEqual([typeof reason === 'string' ? reason : expect.objectContaining(reason)]);
});

it('removes a post without a word that a plugin has dismissed', async () => {
    const ada = await openPlanning();
    const before = ada.getMessages();
    chat.controls.fail(SEND, 400, 1, 'plugin.message_will_be_posted.dismiss_post');
    await ada.send('For the plugin');
    expect([ada.getMessages(), ada.told]).toEqual([before, []]);
    expect(getDraftForChannel(ada.getState(), ada.channelId).draft).toBeFalsy();
});

it('sends posts in order, past a failed one, and none after signing out', async () => {
    const ada = await openPlanning();
    // The delay gives a later post the chance to overtake an earlier one, which the queue has to
    // prevent.
    chat.controls.delay(SEND, 100, 2);
    chat.controls.fail(SEND, 503);
    await Promise.all([ada.send('Refused'), ada.send('First'), ada.send('Second')]);
    const sent = db.channelPosts.get(ada.channelId)?.map(({message}) => message);
    expect(sent?.slice(-2)).toEqual(['First', 'Second']);
    // A failed post stays above those sent after it, while the server has only the other two.
    expect(ada.getMessages().slice(0, 3)).toEqual(['Refused', 'Second', 'First']);

    // The store is cleared while the third post is on its way, so that one still arrives. The
    // fourth is stopped in `attempt`, because the current user is no longer its author.
    meanwhile(ada, () => ada.dispatch(clearStore()), '/posts');
    await Promise.all([ada.send('Third'), ada.send('Fourth')]);
    expect([ada.count('Third'), ada.count('Fourth')]).toEqual([1, 0]);
    expect(ada.getState().entities.posts.posts.size).toBe(0);
});

it('repeats a lost request before it sends later posts, but not after 15 seconds', async () => {
    const ada = await openPlanning();
    // A broken answer counts as a lost request, so the first post is repeated while the second
    // waits behind it.
    chat.controls.truncateAnswer(SEND, 4);
    await Promise.all([ada.send('In a tunnel'), ada.send('Out again')]);
    const sent = db.channelPosts.get(ada.channelId)?.map(({message}) => message);
    expect(sent?.slice(-2)).toEqual(['In a tunnel', 'Out again']);

    const loseLate = () => {
        // If sending starts at 0, the limit is 15,000 ms. After the pause of 1000 ms, the clock
        // shows about 16,000, so the app gives up instead of trying again.
        ada.client.environment.now = () => Date.now() + 15_000;
        throw new TypeError('The network has changed.');
    };
    meanwhile(ada, loseLate, '/posts');
    await ada.send('Too late');
    expect(ada.find('Too late').failed).toBe(true);
});

it('sends no post that waited behind a lost one, so that the user can send both in order', async () => {
    const ada = await openPlanning();
    const {fetch, now} = ada.client.environment;
    ada.client.environment.fetch = () => {
        ada.client.environment.now = () => now() + 15_000;
        throw new TypeError('No network');
    };
    // The network is back as soon as the first post has failed. The second could be sent now, and
    // fails only because `sendInOrder` finds a loss that is newer than the post.
    const first = ada.send('Is the shop open?').then(() => {
        ada.client.environment.fetch = fetch;
    });
    await Promise.all([first, ada.send('If not, call me.')]);
    expect(['Is the shop open?', 'If not, call me.'].map(message => ada.find(message).failed)).toEqual([true, true]);
    // This post was written after the loss and already knows of it, so the queue lets it pass.
    await ada.send('Back again');
    expect(ada.count('Back again')).toBe(1);
});

it('lets a new post wait for a network for five minutes, but not one that the server may have received before', async () => {
    const ada = await openPlanning();
    // Makes the app believe that it is offline, so that a new post first asks for the time of the
    // last view.
    vi.stubGlobal('navigator', {onLine: false});
    const {environment} = ada.client;
    const {now} = environment;
    /** Loses the answer to the next request, which takes until the given minute. */
    const loseUntil = (minute: number, request?: string) => {
        const lose = () => {
            // Minutes count from the start of the test, not from the previous loss, because `now`
            // is the clock from before the changes.
            environment.now = () => now() + minute * 60_000;
            throw new TypeError('No network');
        };
        meanwhile(ada, lose, request);
    };
    // The wait begins at minute 0 and may last until minute 5, so a loss at minute 4 is still
    // repeated.
    loseUntil(4, '/members/me');
    await ada.send('In a lift');
    expect(ada.find('In a lift').failed).toBeFalsy();
    // The clock already stands at minute 4, so this wait ends at minute 9. The loss at minute 10
    // is too late.
    loseUntil(10, '/members/me');
    await ada.send('In a tunnel');
    expect(ada.find('In a tunnel').failed).toBe(true);
    // A failed post skips the wait and has only 15 seconds from minute 10. Without a path, the
    // loss hits the next request, whichever it is.
    loseUntil(11);
    await ada.dispatch(createPost(ada.find('In a tunnel')));
    expect(ada.find('In a tunnel').failed).toBe(true);
    vi.unstubAllGlobals();
});

it.each(['before', 'after'])('shows a post once that is loaded %s its lost answer', async when => {
    const ada = await openPlanning();
    const load = () => ada.dispatch(refreshChannelWithRetry(ada.channelId));
    const loseAnswer = async () => {
        // In this case the store already holds the server's post when the answer is lost. In the
        // other, the post is loaded only after the repeated request.
        await (when === 'before' && load());
        throw new TypeError('The network has changed.');
    };
    meanwhile(ada, loseAnswer, '/posts');
    await ada.send(`Lost ${when}`);
    await load();
    expect(ada.getMessages().filter(message => message === `Lost ${when}`)).toHaveLength(1);
    expect(ada.find(`Lost ${when}`).failed).toBeFalsy();
});

it('sends two posts that were written in the same millisecond', async () => {
    const ada = await openPlanning();
    // With the clock standing still, a temporary id made from the user and the time alone would be
    // the same for both posts.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now());
    await Promise.all([ada.send('One'), ada.send('Two')]);
    expect(ada.getMessages().slice(0, 2)).toEqual(['Two', 'One']);
    expect([ada.count('One'), ada.count('Two')]).toEqual([1, 1]);
});

it.each(['before the answer', 'after the answer', 'in place of the answer'])(
    'shows a post once if its event arrives %s',
    async when => {
        const ada = await openPlanning();
        const before = ada.getMessages();
        if (when === 'in place of the answer') {
            chat.controls.fail(SEND, 503);
        }
        const sending = ada.send(when);
        const {pending_post_id} = ada.find(when);
        const draft = {channel_id: ada.channelId, message: when, pending_post_id};
        // The event carries the temporary id of the pending post, by which the app can tell that
        // both are the same message.
        const arrive = () =>
            ada.dispatch(receivedNewPost({...createOnServer(chat.chat, ada.user, draft), pending_post_id}, false));
        if (when !== 'after the answer') {
            arrive();
        }
        await sending;
        if (when === 'after the answer') {
            arrive();
        }
        expect(ada.getMessages()).toEqual([when, ...before]);
        expect(ada.find(when).failed).toBeFalsy();
        // An id left here would keep the post pending although the server has it, even where the
        // request itself failed.
        expect(ada.getState().entities.posts.pendingPostIds).toEqual([]);
        expect(ada.getUnread()).toBe(0);
    },
);

it('counts a post once if the counts were loaded while it was sent', async () => {
    const ada = await openPlanning();
    const {createPost: create} = ada.client;
    vi.spyOn(ada.client, 'createPost').mockImplementation(async post => {
        const sent = await create.call(ada.client, post);
        // These counts already include the new post, but reach the store before the answer does.
        // Adding one for the answer would count the post twice.
        ada.dispatch({type: 'RECEIVED_CHANNEL', data: await ada.client.getChannel(ada.channelId)});
        return sent;
    });
    await ada.send('Counted');
    expect(getAllChannels(ada.getState())[ada.channelId]?.total_msg_count).toBe(ada.channel.total_msg_count);
});

it('shows a post that the user removed while it was sent', async () => {
    const ada = await openPlanning();
    const sending = ada.send('Too late');
    // Removing the pending post does not stop its request. The server has the message in the end,
    // so the list must show it again.
    ada.dispatch(removePost(ada.find('Too late')));
    await sending;
    expect(ada.getMessages()[0]).toBe('Too late');
});

it('keeps the line above new messages if the user answers in a collapsed thread, here or on another device', async () => {
    chat.controls.changeConfig({CollapsedThreads: 'always_on'});
    const ada = await openPlanning();
    await connect(ada);
    // Without a line, the time is missing or 0.
    const getViewTime = () => ada.getState().views.channel.lastChannelViewTime[ada.channelId] ?? 0;
    const time = getViewTime();
    const reply = {channel_id: ada.channelId, root_id: ada.find('Shall we meet on Monday?').id, message: 'Yes.'};
    // A reply in a collapsed thread does not read the channel: `send` skips `watchReadRequest` for
    // it. The next step sends the same reply as if from another device.
    await ada.dispatch(createPost(reply));
    const {id} = createOnServer(chat.chat, ada.user, reply);
    await ada.until(state => getPost(state, id));
    expect(getViewTime()).toBe(time);
});

it('tells the user about a failed post if its channel or thread is not visible', async () => {
    chat.controls.changeConfig({CollapsedThreads: 'always_on'});
    const ada = await openPlanning();
    const {id: root_id} = ada.find('Shall we meet on Monday?');
    const fail = async (post: object = {}) => {
        chat.controls.fail(SEND, 503);
        await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Lost', ...post}));
        // Empties the list of alerts, so that each call returns only those of its own post.
        return ada.told.splice(0);
    };
    const alert = (thread = '') =>
        expect.objectContaining({
            title: 'mobile.post.failed_title',
            values: {channelName: ada.channel.display_name, thread},
        });
    expect(await fail()).toEqual([]);
    // The channel is still open, but a hidden app may show another one when the user returns, so
    // the alert is needed.
    vi.stubGlobal('document', {visibilityState: 'hidden'});
    expect(await fail()).toEqual([alert()]);
    vi.unstubAllGlobals();
    // With collapsed threads, the reply is not in the channel's list, so the open channel does not
    // spare the user the alert. Opening the thread does.
    expect(await fail({root_id})).toEqual([alert('Shall we meet on Monday?')]);
    ada.dispatch(selectPost(root_id));
    expect(await fail({root_id})).toEqual([]);
    ada.dispatch(selectPost(''));
    // Without an open channel, even a post outside threads is out of sight.
    ada.dispatch({type: 'SELECT_CHANNEL', data: ''});
    expect(await fail()).toEqual([alert()]);
});
