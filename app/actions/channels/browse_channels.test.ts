/*
 * Runs the channel listing actions against a chat server set up by the test support, and checks
 * both what they resolve to and what they leave in the store. The chat is created once for the
 * whole file, so channels made or marked as shared by one test are still there for the next. The
 * last two tests cover merging partial records and dropping a stale offer.
 */
import {expect, it} from 'vitest';
import type {AsyncAction} from '@/actions/server_call';
import type {ChannelRecord} from '@/model/channels/types';
import {joinablePublicChannels} from '@/store/selectors/channels/channel_browsing';
import {getAllChannels as getStoredChannels} from '@/store/selectors/channels/channels';
import {byName} from '../../../server/chat/by_name';
import {archiveChannel, createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import * as lists from './browse_channels';
import {joinChannel} from './join_channel';

const {chat, signIn} = await startChat();
const {user, channel} = byName(chat);
const {team_id: alpha} = channel('planning');
/**
 * Also the template for `garden` below, which differs just in its `name`.
 */
const plans = {team_id: alpha, type: 'O', name: 'old-plans', display_name: 'Old Plans'} as const;
archiveChannel(chat, user('ada'), createChannel(chat, user('ada'), plans));

// Pages count from 0. With three to a page, `books`, `off-topic` and `planning` fill page 0, which
// leaves `town-square` for page 1.
it.each<[string, AsyncAction<ChannelRecord[]>, string[]]>([
    ['the public channels', lists.getChannels(alpha), ['books', 'off-topic', 'planning', 'town-square']],
    ['a page of public channels', lists.getChannels(alpha, 1, 3), ['town-square']],
    ['archived channels', lists.getArchivedChannels(alpha), ['old-plans']],
    ['suggestions', lists.autocompleteChannels(alpha, 'plan'), ['planning']],
    ['suggestions for a search', lists.autocompleteChannelsForSearch(alpha, 'budg'), ['budget']],
    ['channels found by name', lists.searchChannels(alpha, 'plan'), ['planning']],
    ['archived channels found by name', lists.searchChannels(alpha, 'plan', true), ['old-plans']],
])('lists %s', async (_, list, names) => {
    // Signs in without entering a channel, since the last assertion needs a store that holds
    // nothing but the listed channels.
    const ada = await signIn('ada');
    const {data = []} = await ada.dispatch(list);
    expect(data.map(({name}) => name)).toEqual(names);
    expect(Object.values(getStoredChannels(ada.getState()))).toEqual(data);
});

it('keeps the stored fields of a channel that is listed as shared', async () => {
    channel('budget').shared = true;
    channel('books').shared = true;
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await ada.dispatch(lists.getSharedChannels(alpha));
    const stored = getStoredChannels(ada.getState());
    // The whole record is compared, so a default such as type `O` written over a stored field
    // would fail here.
    expect(stored[channel('budget').id]).toEqual(channel('budget'));
    // These values match the defaults that stand in for a channel the store does not hold.
    expect(stored[channel('books').id]).toMatchObject({type: 'O', delete_at: 0, shared: true, display_name: 'Books'});
});

it('offers an archived channel no longer once joining it has failed', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    // Created by ben, so that ada is not a member and the channel counts as joinable for her.
    const garden = createChannel(chat, user('ben'), {...plans, name: 'garden'});
    // Has to come before the archiving, so that the store takes in `garden` as an open channel.
    await ada.dispatch(lists.getChannels(alpha));
    archiveChannel(chat, user('ben'), garden);
    expect((await ada.dispatch(joinChannel(user('ada').id, {channelId: garden.id}))).error).toBeTruthy();
    // Waits for the state instead of checking it at once, because the store may catch up after the
    // failed join has resolved.
    await ada.until(state => !joinablePublicChannels(state).some(({id}) => id === garden.id));
});
