/*
 * Proves that a channel stored by a search can't make the paged list show a gap. The search runs
 * before the hook, so the store already holds the last name while only the first page is loaded.
 * The test then checks the list after one page and after the second.
 */
import {expect, it} from 'vitest';
import {searchChannels} from '@/actions/channels/browse_channels';
import {byName} from '../../../server/chat/by_name';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {runHook} from '../../../test/support/run_hook';
import {useChannelBrowser} from './use_channel_browser';

it('lists channels found by an earlier search only after those above them', async () => {
    const server = await startChat();
    const {user, team} = byName(server.chat);
    // Two digits in each name, from Plot 10 to Plot 99, make alphabetical and numeric order the
    // same.
    const names = Array.from({length: 90}, (_, index) => `Plot ${index + 10}`);
    for (const [index, display_name] of names.entries()) {
        createChannel(server.chat, user('ben'), {
            team_id: team('alpha').id,
            type: 'O',
            name: `p${index}`,
            display_name,
        });
    }
    const ada = await openTeam(server, 'ada');
    await ada.dispatch(searchChannels(ada.teamId, 'Plot 99'));
    const getBrowser = runHook(ada, useChannelBrowser);
    const getNames = () => getBrowser().channels.flatMap(({display_name}) => display_name.match(/^Plot.*/) ?? []);
    await expect.poll(() => getBrowser().list.items.length).toBe(50);
    // Any run from Plot 10 without a gap passes. Plot 99 straight after the first page would not.
    expect(getNames()).toEqual(names.slice(0, getNames().length));
    getBrowser().list.loadMore();
    await expect.poll(getNames).toEqual(names);
});
