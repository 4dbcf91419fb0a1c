/*
 * Checks that a channel becomes unread again when a request that counts it as read reaches the
 * server late. Ada's request for planning is held back while she moves on to budget and Ben writes
 * in planning, then it is released with the clock put forward. The outcome is read from both the
 * server's database and Ada's store.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {getUnreadChannelIds} from '@/store/selectors/channels/unread_counts';
import type {Thunk} from '@/store/store';
import {byName} from '../../../server/chat/by_name';
import {createPost as createOnServer} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';
import {createPost} from './send_post';

const chat = await startChat();
const {user} = byName(chat.chat);

afterEach(() => vi.restoreAllMocks());

it.each<[string, string, (channelId: string) => Thunk<unknown>]>([
    ['a message', 'POST /posts', channel_id => createPost({channel_id, message: 'On my way.'})],
    ['the report that the user reads', 'POST /channels/members/me/view', markChannelViewedAndRead],
])('keeps what others wrote after the user had left unread, though %s arrives late', async (_, request, read) => {
    const ada = await openTeam(chat, 'ada');
    const [planning, budget] = [ada.idOf('planning'), ada.idOf('budget')];
    await connect(ada);
    await ada.dispatch(handleSelectChannel(planning));
    await ada.settle();
    chat.controls.hold(request);
    // Not awaited, because its request stays held until the release below.
    ada.dispatch(read(planning));
    await ada.dispatch(handleSelectChannel(budget));
    createOnServer(chat.chat, user('ben'), {channel_id: planning, message: 'Wait!'});
    const {now} = Date;
    // A request counts as late after 3000 ms, so ten seconds are added to the clock rather than
    // waited for. The real function is taken from Date beforehand, since a mock that called
    // Date.now would call itself without end.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 10_000);
    chat.controls.release(request);
    await ada.settle();
    const {channels, channelMembers} = chat.chat.db;
    const member = channelMembers.get(planning)?.get(user('ada').id);
    expect(channels.get(planning)?.total_msg_count).toBeGreaterThan(member?.msg_count ?? 0);
    expect(getUnreadChannelIds(ada.getState())).toContain(planning);
});
