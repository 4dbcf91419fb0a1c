/*
 * Checks which messages the server still counts as unread when a request that reads a channel
 * arrives late, falls into an outage or meets a covered channel. `openPlanning` puts a connected
 * app into the channel; a test then writes as another user straight on the server, holds requests
 * or cuts the connection, and lets the user leave or return. The result comes from the server's
 * records through `getUnread`, in some tests also from the app's store. The order of steps
 * matters: a post counts as seen if the app had stored it when the user left.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {markChannelViewedAndRead, setChannelCovered} from '@/actions/channels/mark_channel_read';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {close} from '@/actions/live/close_connection';
import {init} from '@/actions/live/connection';
import {getUnreadChannelIds, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import type {Thunk} from '@/store/store';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {setReadUntil} from '../../../server/chat/rules/channels/reading';
import {createPost as createOnServer} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import {setUnreadPost} from './mark_post_unread';
import {createPost} from './send_post';

const chat = await startChat();
const {channel, user} = byName(chat.chat);

afterEach(() => vi.restoreAllMocks());

/** Opens a channel with a connected app. `getUnread` returns the first message that is unread on the server. */
async function openPlanning() {
    const ada = await openTeam(chat, 'ada');
    const planning = ada.idOf('planning');
    await connect(ada);
    await ada.dispatch(handleSelectChannel(planning));
    await ada.settle();
    const {channelPosts, channelMembers} = chat.chat.db;
    return {
        ada,
        planning,
        leave: () => ada.dispatch(handleSelectChannel(ada.idOf('budget'))),
        /** Reads the channel on another device, ten seconds later. */
        readElsewhere() {
            const member = getMember(chat.chat, planning, user('ada').id);
            // The time must lie after whatever this device has reported, because `restoreUnread`
            // takes a view for its own if `last_viewed_at` is not later than the time in
            // `readHereOf`.
            setReadUntil(chat.chat, channel('planning'), member, Date.now() + 10_000);
            return member;
        },
        write: (message: string) => createOnServer(chat.chat, user('ben'), {channel_id: planning, message}),
        getUnread() {
            const {last_viewed_at = 0} = channelMembers.get(planning)?.get(user('ada').id) ?? {};
            // With `last_viewed_at` 100 and posts at 90, 100 and 110, this finds the one at 110: a
            // post at the very time of the view counts as read.
            return channelPosts.get(planning)?.find(({create_at}) => create_at > last_viewed_at)?.message;
        },
    };
}

it.each<[string, string, (channelId: string) => Thunk<unknown>]>([
    ['a message', 'POST /posts', channel_id => createPost({channel_id, message: 'On my way.'})],
    ['the report that the user reads', 'POST /channels/members/me/view', markChannelViewedAndRead],
])('keeps only what others wrote after the user had left unread, though %s arrives late', async (_, request, read) => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    chat.controls.hold(request);
    ada.dispatch(read(planning));
    const {id} = write('Hurry!');
    // The app must store this post before the user leaves. Otherwise it would be missing from the
    // seen ids, and would become unread again together with the next one.
    await ada.until(({entities}) => entities.posts.posts.has(id));
    await leave();
    write('Wait!');
    const {now} = Date;
    // Ten seconds exceed `LATE_MS`, so `watchReadRequest` takes the request for a late one without
    // a real wait. The real `now` is kept beforehand, since the mock would otherwise call itself.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 10_000);
    chat.controls.release(request);
    await ada.settle();
    await expect.poll(getUnread).toBe('Wait!');
    await ada.until(state => getUnreadChannelIds(state).includes(planning));
});

it('keeps read what the user has answered on another device, though a message arrives late', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    chat.controls.hold('POST /posts');
    ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    const {id} = write('Hurry!');
    await ada.until(({entities}) => entities.posts.posts.has(id));
    await leave();
    write('Which room?');
    // This own post never went through the app, so its id is not in `sentHereOf`. `restoreUnread`
    // takes it for an answer from elsewhere and skips what was written before it.
    createOnServer(chat.chat, user('ada'), {channel_id: planning, message: 'Number four.'});
    const {now} = Date;
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 10_000);
    chat.controls.release('POST /posts');
    await ada.settle();
    expect(getUnread()).toBeUndefined();
});

it('keeps what others wrote unread if the user answers during an outage and leaves before it arrives', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    chat.controls.refuseSockets(true);
    chat.controls.dropSockets('ada');
    await ada.until(({websocket}) => !websocket.connected);
    write('Wait!');
    await ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    // The answer has made the server count the missed message as read too. Only leaving the
    // channel brings it back.
    expect(getUnread()).toBeUndefined();
    await leave();
    await expect.poll(getUnread).toBe('Wait!');
    await ada.until(state => getUnreadChannelIds(state).includes(planning));
});

it('keeps what others wrote unread behind another screen only until that closes', async () => {
    const {ada, planning, write, getUnread} = await openPlanning();
    const first = write('Are you there?');
    await ada.until(({entities}) => entities.posts.posts.has(first.id));
    await ada.settle();
    ada.dispatch(close(true));
    write('Wait!');
    await ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    ada.dispatch(setChannelCovered(true));
    await ada.until(state => isManuallyUnread(state, planning));
    // The server has not answered yet.
    ada.dispatch(setChannelCovered(false));
    await ada.settle();
    // The app had set this mark itself, so it ends with the cover. `endRestoredUnread` first waits
    // for the server's answer, which would otherwise set the mark again.
    expect(getUnread()).toBeUndefined();

    ada.dispatch(setChannelCovered(true));
    await ada.settle();
    // Now the mark is the user's own. The post last marked is no longer the one in `restoredOf`,
    // so uncovering the channel leaves it unread.
    await ada.dispatch(setUnreadPost(user('ada').id, first.id));
    ada.dispatch(setChannelCovered(false));
    await ada.settle();
    expect(getUnread()).toBe('Are you there?');
});

it('reads a channel to which the user returns while the server marks it as unread again', async () => {
    const {ada, planning, leave, write, getUnread} = await openPlanning();
    ada.dispatch(close(true));
    write('Wait!');
    await ada.dispatch(createPost({channel_id: planning, message: 'On my way.'}));
    const request = 'POST /users/:user_id/posts/:post_id/set_unread';
    chat.controls.hold(request);
    await leave();
    await ada.until(state => isManuallyUnread(state, planning));
    await ada.dispatch(handleSelectChannel(planning));
    // The answer arrives only when the channel is visible again, so the mark must be removed after
    // it, not on the return.
    chat.controls.release(request);
    await ada.settle();
    expect(getUnread()).toBeUndefined();
    expect(isManuallyUnread(ada.getState(), planning)).toBe(false);
});

it.each([true, false])('shows nothing as new that the user has read on another device (resync: %s)', async resync => {
    const {ada, planning, leave, write, readElsewhere} = await openPlanning();
    ada.dispatch(close(true));
    const {id} = write('Are you there?');
    const {last_viewed_at} = readElsewhere();
    chat.controls.refuseResuming(resync);
    ada.dispatch(init());
    await ada.until(({views}) => views.channel.lastChannelViewTime[planning] === last_viewed_at);
    expect(ada.getState().entities.posts.posts.has(id)).toBe(true);
    // The post is stored, but older than the reading ten seconds ahead, so `skipReadElsewhere`
    // leaves it out of the count.
    expect(ada.getState().views.channel.unreadMessageCount[planning]).toBe(0);
    chat.controls.refuseResuming(false);
    await leave();
});

it('leaves read what the user read on another device before opening the channel in an outage', async () => {
    const {ada, planning, leave, write, getUnread, readElsewhere} = await openPlanning();
    await leave();
    chat.controls.refuseSockets(true);
    chat.controls.dropSockets('ada');
    await ada.until(({websocket}) => !websocket.connected);
    write('Wait!');
    readElsewhere();
    chat.controls.hold('GET /channels/:id/posts');
    await ada.dispatch(handleSelectChannel(planning));
    await leave();
    // Leaving starts `restoreUnread` in a timer. This later timer lets it begin before the held
    // posts are released.
    await new Promise(resolve => setTimeout(resolve));
    chat.controls.release('GET /channels/:id/posts');
    await ada.settle();
    expect(getUnread()).toBeUndefined();
});

it('keeps read what the user reads on another device during an outage, and asks for missed posts only then', async () => {
    const {ada, planning, leave, write, getUnread, readElsewhere} = await openPlanning();
    ada.dispatch(close(true));
    write('Wait!');
    readElsewhere();
    await leave();
    // This request shows that `restoreUnread` has run. It finds a view later than its own last
    // one, and so marks nothing.
    await expect.poll(() => ada.take().requests).toContain('GET /channels/:id/members/me');
    await ada.settle();
    expect(getUnread()).toBeUndefined();

    ada.dispatch(init());
    await ada.until(({websocket}) => websocket.connected);
    await ada.dispatch(handleSelectChannel(planning));
    await ada.settle();
    ada.take();
    // The app is connected and has loaded the channel, so leaving it must not ask for missed
    // posts, although there was an outage before.
    await leave();
    await ada.settle();
    // The other channel loads its posts.
    expect(ada.take().requests.filter(request => request.endsWith('/posts?since'))).toHaveLength(1);
});
