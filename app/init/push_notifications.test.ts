/*
 * Runs the notification handlers against a chat server started in the test, with ben signed in to
 * a real store. Each test dispatches a handler as the app would, then reads the store or a stubbed
 * browser function. The server's state is shared by the tests.
 */
import {expect, it, vi} from 'vitest';
import {getChannelAndMyMember} from '@/actions/channels/load_channel';
import {openTeam} from '@/actions/teams/open_team';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {byName} from '../../server/chat/by_name';
import {viewChannel} from '../../server/chat/rules/channels/reading';
import {createPost} from '../../server/chat/rules/posts/posts';
import {startChat} from '../../test/support/chat';
import {
    onNotificationReceivedBackground,
    onNotificationReceivedForeground,
    startFromNotification,
} from './push_notifications';

const {chat, controls, signIn} = await startChat();

it('opens no other channel while that of the notification that started the app is loading', async () => {
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = byName(chat).channel('books');
    ben.dispatch({type: 'SELECT_TEAM', data: team_id});
    // Held before the dispatch, so that `openTeam` runs while the notification's channel is still
    // loading.
    controls.hold('GET /channels/:id');
    // Awaiting this here would never end, as the answer is held until the release below.
    const started = ben.dispatch(startFromNotification({channel_id, team_id}, () => undefined));
    await ben.dispatch(openTeam(team_id));
    expect(getCurrentChannelId(ben.getState())).toBe('');
    controls.release('GET /channels/:id');
    await started;
    expect(getCurrentChannelId(ben.getState())).toBe(channel_id);

    // No channel has this id, so following the notification fails and the channel opened before
    // must stay current.
    await ben.dispatch(startFromNotification({channel_id: 'deleted', team_id}, () => undefined));
    expect(getCurrentChannelId(ben.getState())).toBe(channel_id);
});

it('leaves the number on the icon to the service worker while the app is hidden', async () => {
    const ben = await signIn('ben');
    const setAppBadge = vi.fn(async () => undefined);
    vi.stubGlobal('navigator', {setAppBadge});
    vi.stubGlobal('caches', {open: async () => ({put: async () => undefined})});
    const payload = {type: 'message', channel_id: byName(chat).channel('books').id} as const;
    // Without `foreground` or `userInteraction`, the handler only loads posts. The single badge
    // call comes from the next dispatch.
    ben.dispatch(onNotificationReceivedBackground(payload));
    ben.dispatch(onNotificationReceivedForeground(payload));
    await expect.poll(() => setAppBadge.mock.calls.length).toBe(1);
    vi.unstubAllGlobals();
});

it('keeps posts unread that have arrived since the channel was read on another device', async () => {
    const ben = await signIn('ben');
    const {user, channel} = byName(chat);
    const {id: channel_id} = channel('books');
    const countMentions = () => getMyChannelMember(ben.getState(), channel_id)?.mention_count;
    // Ben's count restarts at 0 here, so Ada's mention makes it exactly 1.
    viewChannel(chat, user('ben'), channel('books'));
    createPost(chat, user('ada'), {channel_id, message: '@ben Which chapter?'});
    await ben.dispatch(getChannelAndMyMember(channel_id));
    // A `root_id` means that only a thread was read, so the channel's count stays 1.
    ben.dispatch(onNotificationReceivedForeground({type: 'clear', channel_id, root_id: 'thread'}));
    expect(countMentions()).toBe(1);

    ben.dispatch(onNotificationReceivedForeground({type: 'clear', channel_id}));
    // The handler clears the count synchronously. An `await` before this line could let the
    // recount's answer arrive first.
    expect(countMentions()).toBe(0);
    // The recount then restores the server's 1.
    await expect.poll(countMentions).toBe(1);
});
