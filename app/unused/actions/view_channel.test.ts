import {expect, it} from 'vitest';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getTeamUnread} from '@/store/selectors/teams';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {watchTraffic} from '../../../test/support/traffic';
import {markChannelAsUnread, viewChannel} from './view_channel';

const {controls, signIn} = await startChat();
const PREFERENCES = 'PUT /users/:id/preferences';

it('records when a channel was viewed, and leaves its counts alone', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const {settle, take} = watchTraffic(ada);
    const before = getMyChannelMember(ada.getState(), ada.channelId);
    ada.dispatch({type: 'ADD_MANUALLY_UNREAD', data: {channelId: ada.channelId}});

    controls.fail('POST /channels/members/:id/view');
    expect((await ada.dispatch(viewChannel(ada.channelId))).error).toBeTruthy();
    expect(getMyChannelMember(ada.getState(), ada.channelId)).toBe(before);

    await ada.dispatch(viewChannel(ada.channelId));
    const last_viewed_at = expect.toSatisfy((time: number) => time > (before?.last_viewed_at ?? 0));
    expect(getMyChannelMember(ada.getState(), ada.channelId)).toEqual({...before, last_viewed_at});
    expect(isManuallyUnread(ada.getState(), ada.channelId)).toBe(false);
    await settle();
    expect(take().requests.filter(request => request === PREFERENCES)).toHaveLength(1);
});

it.each([
    ['a post', [], false, 'all', [1, 0, 1, 0, 0]],
    ['a root post that mentions the user', ['me'], true, 'all', [1, 1, 1, 1, 1]],
    ['a post in a muted channel', [], true, 'mention', [1, 1, 0, 0, 0]],
    ['a mention in a muted channel', ['me'], false, 'mention', [1, 0, 0, 0, 1]],
])('counts %s as unread', async (_, mentioned, isRoot, mark_unread, expected) => {
    const ada = await enterChannel(await signIn('ada'), 'off-topic');
    const {channelId: channel_id, teamId} = ada;
    ada.dispatch({type: 'RECEIVED_CHANNEL_PROPS', data: {channel_id, notifyProps: {mark_unread}}});
    ada.dispatch({type: 'SELECT_TEAM', data: ''});
    const count = () => {
        const channel = getStoredChannel(ada.getState(), channel_id);
        const {msg_count = 0, msg_count_root = 0} = getTeamUnread(ada.getState(), teamId) ?? {};
        const mentions = getMyChannelMember(ada.getState(), channel_id)?.mention_count ?? 0;
        return [channel?.total_msg_count ?? 0, channel?.total_msg_count_root ?? 0, msg_count, msg_count_root, mentions];
    };
    const before = count();
    const userIds = mentioned.map(() => ada.getState().entities.users.currentUserId);
    await ada.dispatch(markChannelAsUnread(teamId, channel_id, userIds, isRoot));
    expect(count().map((number, index) => number - (before[index] ?? 0))).toEqual(expected);
});
