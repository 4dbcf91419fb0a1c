/*
 * Follows notifications as a signed-in user and checks where the app ends up: the channel and
 * thread in its store, the screens in `Navigation`, and the mentions that the server still counts
 * as unread. The tests use one chat, started at the top. To let something happen in the middle of
 * following, they hold a request, act, and release it.
 */
import {setImmediate} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {setChannelCovered} from '@/actions/channels/mark_channel_read';
import {close} from '@/actions/live/close_connection';
import {handleSelectTeamAndChannel} from '@/actions/notifications/open_notification';
import {AppEventEmitter} from '@/model/events';
import {getCurrentChannelId} from '@/store/selectors/current';
import {byName} from '../../../server/chat/by_name';
import {getMember} from '../../../server/chat/rules/channels/channel_access';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import {resetToChannel} from '../helpers';
import {Navigation} from '../service';
import {followNotification} from './follow_notification';
import {openThread, selectOpenThread} from './open_thread';

const {chat, controls, signIn} = await startChat();
const {channel, user} = byName(chat);

it('stops when the user opens another channel while that of the notification is loading', async () => {
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('books');
    const [planning, budget] = [channel('planning').id, channel('budget').id];
    await ben.dispatch(handleSelectTeamAndChannel(team_id, budget));
    // Leaves planning as the current channel, so that going to budget below is a real change of
    // channel.
    await ben.dispatch(handleSelectTeamAndChannel(team_id, planning));
    resetToChannel();

    controls.hold('GET /channels/:id');
    // Not awaited here, because it can't finish before the held request is released.
    const following = ben.dispatch(followNotification({channel_id, team_id, root_id: 'root'}));
    // Gives `following` a turn of the event loop to get under way before the user moves on.
    await setImmediate();
    await ben.dispatch(handleSelectTeamAndChannel(team_id, budget));
    ben.dispatch(openThread('other', budget));
    controls.release('GET /channels/:id');
    await following;

    expect(getCurrentChannelId(ben.getState())).toBe(budget);
    expect(ben.getState().entities.posts.selectedPostId).toBe('other');
    const opened = Navigation.getState().layers[0]?.screens.map(({passProps}) => passProps);
    // The main screen and the user's own thread. A screen for `root` would mean that the
    // notification went on after the user had left.
    expect(opened).toEqual([{}, {channelId: budget, rootId: 'other'}]);
});

it('opens the main screen while the channel of the notification that started the app is still loading', async () => {
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('books');
    controls.hold('GET /channels/:id');
    const onOpen = vi.fn(resetToChannel);
    const following = ben.dispatch(followNotification({channel_id, team_id, root_id: 'root'}, () => onOpen()));
    // The request is still held here, so this passes only if the main screen doesn't wait for the
    // channel.
    await expect.poll(() => onOpen.mock.calls.length).toBe(1);
    controls.release('GET /channels/:id');
    await following;
    const opened = Navigation.getState().layers[0]?.screens.map(({passProps}) => passProps);
    // After the release, the thread is added above the main screen that was already open.
    expect(opened).toEqual([{}, {channelId: channel_id, rootId: 'root'}]);
});

it('scrolls to the newest message if the channel of the notification is open already', async () => {
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('planning');
    const onScroll = vi.fn();
    const stop = AppEventEmitter.on('scroll-to-bottom', onScroll);
    // This call has to open the channel first, so it doesn't scroll. Only the second one finds it
    // open.
    await ben.dispatch(followNotification({channel_id, team_id}));
    expect(onScroll).not.toHaveBeenCalled();
    await ben.dispatch(followNotification({channel_id, team_id}));
    expect(onScroll).toHaveBeenCalledWith('Channel');
    // The emitter is shared, so the listener would otherwise outlive this test.
    stop();
});

/** Opens the planning channel. `hear` writes a message there, and waits until the app has handled it. */
async function openPlanning() {
    const ben = await openTeam({signIn}, 'ben');
    const {id: channel_id, team_id} = channel('planning');
    // Writes directly to the server's chat as another user, without the app of `ben`. With a
    // `root_id`, the message is a reply in that thread.
    const say = (message: string, root_id = '') => createPost(chat, user('ada'), {channel_id, message, root_id});
    await connect(ben);
    await ben.dispatch(handleSelectTeamAndChannel(team_id, channel_id));
    await ben.settle();
    return {
        ben,
        channel_id,
        team_id,
        say,
        async hear(message: string) {
            const {id} = say(message);
            // The message has to be in the store before `settle`, which then lets the app finish
            // its reaction. Without this, a count could be read too early and look right by
            // chance.
            await ben.until(({entities}) => entities.posts.posts.has(id));
            await ben.settle();
        },
        // Read from the server, not from the app's store, so it shows whether the app has really
        // marked the channel as read. Mentions in replies are not in this count.
        getMentions: () => getMember(chat, channel_id, user('ben').id).mention_count_root,
    };
}

it('keeps a channel unread while the thread of a notification or another screen covers it', async () => {
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const {ben, channel_id, team_id, say, hear, getMentions} = await openPlanning();
    // Leaves planning, so that the next messages there arrive while another channel is open.
    await ben.dispatch(handleSelectTeamAndChannel(team_id, channel('budget').id));
    await ben.settle();

    const root = say('@ben, can you come?');
    say('At four, @ben.', root.id);
    await ben.dispatch(followNotification({channel_id, team_id, root_id: root.id}));
    await hear('Bring cake, @ben!');
    // The root message and the one about the cake. The reply mentions `ben` too, but belongs to
    // the thread.
    expect(getMentions()).toBe(2);

    Navigation.back();
    // Brings the selected thread in the store in line with the screens after going back. The
    // channel is then in view, and its mentions are read.
    ben.dispatch(selectOpenThread());
    await expect.poll(getMentions).toBe(0);
    await ben.settle();

    // Covers the channel without opening a thread. The count starts from 0 here, so the next
    // message makes it 1.
    ben.dispatch(setChannelCovered(true));
    await hear('Where are you, @ben?');
    expect(getMentions()).toBe(1);
    ben.dispatch(setChannelCovered(false));
    await expect.poll(getMentions).toBe(0);

    // As after a time in the background.
    ben.dispatch(close(true));
    // Uses `say` because the connection is closed: `hear` would wait for the message to reach the
    // store.
    say('We saved you some, @ben.');
    await ben.dispatch(followNotification({channel_id, team_id, root_id: root.id}));
    await ben.settle();
    // Planning was already the current channel, but the thread covers it again, so the message
    // missed in the meantime stays unread.
    expect(getMentions()).toBe(1);
});
