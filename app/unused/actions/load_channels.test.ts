/*
 * Tests both loaders of the server-wide channel list, with and without the total count, on one
 * shared chat server.
 */
import {expect, it} from 'vitest';
import {getAllChannels as getStoredChannels} from '@/store/selectors/channels/channels';
import {startChat} from '../../../test/support/chat';
import {getAllChannels, getAllChannelsWithCount} from './load_channels';

const {signIn} = await startChat();

it('lists all channels of the server', async () => {
    const ada = await signIn('ada');
    const {data = []} = await ada.dispatch(getAllChannels(1, 5));
    // Pages count from 0: page 1 with five per page skips five channels and returns the two that
    // are left.
    expect(data.map(({name}) => name)).toEqual(['off-topic', 'town-square']);
    expect(Object.values(getStoredChannels(ada.getState()))).toEqual(data);
});

it('stores the number of all channels on the server', async () => {
    const ada = await signIn('ada');
    const {data} = await ada.dispatch(getAllChannelsWithCount(0, 2));
    expect(data?.channels).toHaveLength(2);
    expect(ada.getState().entities.channels.totalCount).toBe(data?.total_count);
    // The total exceeds the page size, so it can't be the page's length.
    expect(data?.total_count).toBeGreaterThan(2);
});
