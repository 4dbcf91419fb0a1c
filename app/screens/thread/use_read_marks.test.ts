/*
 * Tests `useReadMarks` without a screen: the hook runs in the app of ada, while ben writes posts
 * straight into the chat server of the tests. The assertions compare the state of the server, such
 * as unread replies and mentions, with the state of the app's store, such as the line above the
 * new replies. The tests share one server and its configuration, and the last one switches
 * collapsed threads off, so their order matters.
 */
import {useEffect} from 'react';
import {expect, it, vi} from 'vitest';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {close} from '@/actions/live/close_connection';
import {init} from '@/actions/live/connection';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {selectPost} from '@/actions/posts/select_post';
import {PostListLocations} from '@/model/posts/constants';
import {useSelector} from '@/store/react';
import {getNewMessages} from '@/store/selectors/channels/unread_counts';
import {getPost} from '@/store/selectors/posts/posts';
import {getThread, getThreadLastViewedAt} from '@/store/selectors/threads';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {toThreadRecord} from '../../../server/chat/rules/threads/threads';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {watchTraffic} from '../../../test/support/traffic';
import {useReadMarks} from './use_read_marks';

const {chat, controls, signIn} = await startChat();
const {channel, user} = byName(chat);
controls.changeConfig({CollapsedThreads: 'always_on'});

it('keeps a reply unread if marking it follows the open thread', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id: channelId} = channel('planning');
    const root = createPost(chat, user('ben'), {channel_id: channelId, message: 'Who waters the plants?'});
    const answer = (message: string) =>
        createPost(chat, user('ben'), {channel_id: channelId, root_id: root.id, message});
    // Two replies, so that the test can tell one unread reply from a thread that is unread as a
    // whole.
    answer('I do.');
    const reply = answer('Or Cleo?');
    // The reply must be in the store before it can be marked as unread there.
    await ada.until(state => getPost(state, reply.id));

    const {settle} = watchTraffic(ada);
    ada.dispatch(selectPost(root.id));
    // Starts as undefined, so the first poll for false passes only after the hook has rendered and
    // its effects have run.
    let isFollowing: boolean | undefined;
    runHook(ada, () => {
        const thread = useSelector(state => getThread(state, root.id, true));
        useReadMarks({channelId, rootId: root.id, isAtEnd: true, isAllSeen: {current: false}});
        // Declared after `useReadMarks`, whose effects React therefore runs first. Once this one
        // reports a change, the hook has already reacted to the same render.
        useEffect(() => {
            isFollowing = Boolean(thread?.is_following);
        });
    });
    await expect.poll(() => isFollowing).toBe(false);
    await ada.dispatch(setUnreadPost(user('ada').id, reply.id, PostListLocations.THREAD));
    await expect.poll(() => isFollowing).toBe(true);
    // Gives a wrong request to mark the thread as read time to reach the server. Without the wait,
    // the count could be checked too early.
    await settle();
    expect(toThreadRecord(chat, user('ada').id, root, false).unread_replies).toBe(1);
    // The line lies just before the reply marked as unread: for a reply created at 5000, it is at
    // 4999.
    expect(getThreadLastViewedAt(ada.getState(), root.id)).toBe(reply.create_at - 1);
});

it('moves the line only above missed replies, and only if the user had seen all others', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const {id: channel_id} = channel('planning');
    const {id: root_id} = createPost(chat, user('ada'), {channel_id, message: 'Who has the key?'});
    const write = () => createPost(chat, user('ben'), {channel_id, root_id, message: 'Not me.'}).create_at;
    // Returns once the thread in the store has the time of this reply, so the hook gets the
    // replies one by one.
    const answer = async () => {
        const time = write();
        await ada.until(state => getThread(state, root_id, true)?.last_reply_at === time);
        return time;
    };
    // Writes two replies while the connection is closed. Waiting for the time of the second one
    // ensures that the app has caught up with both.
    const miss = async () => {
        ada.dispatch(close(true));
        write();
        const time = write();
        ada.dispatch(init());
        await ada.until(state => getThread(state, root_id, true)?.last_reply_at === time);
        return time;
    };
    const getLine = () => getThreadLastViewedAt(ada.getState(), root_id);
    const first = await answer();
    ada.dispatch(selectPost(root_id));
    const isAllSeen = {current: true};
    runHook(ada, () => useReadMarks({channelId: channel_id, rootId: root_id, isAtEnd: true, isAllSeen}));
    const last = await answer();
    // This reply arrived over the same connection while the user was reading at the end, so the
    // line stays above the first one.
    expect(getLine()).toBeLessThan(first);
    await miss();
    // The replies came with a new connection, and all earlier ones had been seen. The line moves
    // to the last reply before the gap, above both missed ones.
    await expect.poll(getLine).toBe(last);
    // The user has not seen all replies now. Neither the next missed replies nor a live one may
    // move the line, or unseen replies would end up above it.
    isAllSeen.current = false;
    await miss();
    await answer();
    expect(getLine()).toBe(last);
});

it('without collapsed threads, marks the channel as read with its replies, but not if it has other new messages', async () => {
    // Without collapsed threads, the apps of the other tests would read the channel, too.
    controls.endSessions('ada');
    controls.changeConfig({CollapsedThreads: 'disabled'});
    const ada = await enterChannel(await signIn('ada'), 'planning');
    // The server's clock is known only to the second otherwise.
    const clock = vi.spyOn(ada.client, 'getLatestTime').mockImplementation(time => time);
    const {settle} = watchTraffic(ada);
    await connect(ada);
    const {id: channel_id} = channel('planning');
    const write = async (root_id = '') => {
        const post = createPost(chat, user('ben'), {channel_id, root_id, message: '@ada are you there?'});
        await ada.until(state => getPost(state, post.id));
        return post.id;
    };
    const root_id = await write();
    // Reads the mention in the first post, so that the count starts at 0 and later mentions come
    // from the steps below.
    await ada.dispatch(markChannelViewedAndRead(channel_id));
    const getMentions = () => getMember(chat, channel_id, user('ada').id).mention_count;
    await expect.poll(getMentions).toBe(0);

    await settle();
    ada.dispatch(selectPost(root_id));
    const countNew = () => getNewMessages(ada.getState(), channel_id).count;
    const before = countNew();
    // Arrives before the thread is open, so it stays among the new messages of the channel even
    // when its mention is cleared.
    await write(root_id);
    const openThread = (isAtEnd: boolean) =>
        runHook(ada, () => useReadMarks({channelId: channel_id, rootId: root_id, isAtEnd, isAllSeen: {current: true}}));
    openThread(true);
    await expect.poll(getMentions).toBe(0);
    // The first replies can be above the view.
    expect(countNew()).toBe(before + 1);
    // Adds the closing screen of an earlier visit to the thread.
    openThread(false);
    await write(root_id);
    await expect.poll(getMentions).toBe(0);
    // The reply that arrived in the open thread adds nothing to the count, which still holds just
    // the one from before.
    expect(countNew()).toBe(before + 1);
    await settle();
    clock.mockRestore();
    ada.dispatch(close(true));
    // Not awaited yet: the promise waits for the post to reach the store, which can't happen
    // before the connection is opened again. The post itself is written at once.
    const missed = write(root_id);
    ada.dispatch(init());
    await missed;
    await expect.poll(getMentions).toBe(0);
    // Missed replies can be above the view, too.
    expect(countNew()).toBe(before + 2);
    await settle();
    // A new post outside the thread comes first, so the channel has another new message when the
    // reply arrives. Both mention ada, and both mentions must remain.
    await write();
    await write(root_id);
    await settle();
    expect(getMentions()).toBe(2);
});
