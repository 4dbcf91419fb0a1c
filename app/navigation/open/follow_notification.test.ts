import {setImmediate} from 'node:timers/promises';
import {expect, it, vi} from 'vitest';
import {handleSelectTeamAndChannel} from '@/actions/notifications/open_notification';
import {AppEventEmitter} from '@/model/events';
import {getCurrentChannelId} from '@/store/selectors/current';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {resetToChannel} from '../helpers';
import {Navigation} from '../service';
import {followNotification} from './follow_notification';
import {openThread} from './open_thread';

const {chat, controls, signIn} = await startChat();
const {channel} = byName(chat);

it('stops when the user opens another channel while that of the notification is loading', async () => {
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('books');
    const [planning, budget] = [channel('planning').id, channel('budget').id];
    await ben.dispatch(handleSelectTeamAndChannel(team_id, budget));
    await ben.dispatch(handleSelectTeamAndChannel(team_id, planning));
    resetToChannel();

    controls.hold('GET /channels/:id');
    const following = ben.dispatch(followNotification({channel_id, team_id, root_id: 'root'}));
    await setImmediate();
    await ben.dispatch(handleSelectTeamAndChannel(team_id, budget));
    ben.dispatch(openThread('other', budget));
    controls.release('GET /channels/:id');
    await following;

    expect(getCurrentChannelId(ben.getState())).toBe(budget);
    expect(ben.getState().entities.posts.selectedPostId).toBe('other');
    const opened = Navigation.getState().layers[0]?.screens.map(({passProps}) => passProps);
    expect(opened).toEqual([{}, {channelId: budget, rootId: 'other'}]);
});

it('opens the main screen while the channel of the notification that started the app is still loading', async () => {
    controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('books');
    controls.hold('GET /channels/:id');
    const onOpen = vi.fn(resetToChannel);
    const following = ben.dispatch(followNotification({channel_id, team_id, root_id: 'root'}, () => onOpen()));
    await expect.poll(() => onOpen.mock.calls.length).toBe(1);
    controls.release('GET /channels/:id');
    await following;
    const opened = Navigation.getState().layers[0]?.screens.map(({passProps}) => passProps);
    expect(opened).toEqual([{}, {channelId: channel_id, rootId: 'root'}]);
});

it('scrolls to the newest message if the channel of the notification is open already', async () => {
    const ben = await signIn('ben');
    const {id: channel_id, team_id} = channel('planning');
    const onScroll = vi.fn();
    const stop = AppEventEmitter.on('scroll-to-bottom', onScroll);
    await ben.dispatch(followNotification({channel_id, team_id}));
    expect(onScroll).not.toHaveBeenCalled();
    await ben.dispatch(followNotification({channel_id, team_id}));
    expect(onScroll).toHaveBeenCalledWith('Channel');
    stop();
});
