/*
 * Runs the actions that create, change and archive channels against a test server, and checks what
 * ends up in the store. The tests share one server, so a channel created or archived in one of
 * them is still so in the next. `controls` makes requests fail or wait, which shows that a failed
 * change leaves the store alone and that a late answer does not move the user.
 */
import {expect, it} from 'vitest';
import {fetchMyCategories} from '@/actions/sidebar/load_categories';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getCategoriesWhere} from '@/store/selectors/sidebar/categories';
import {updateChannelHeader, updateChannelPurpose} from '@/unused/actions/edit_channel';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {deleteChannel} from './archive_channel';
import {createChannel, handleCreateChannel} from './create_channel';
import {patchChannel} from './edit_channel';
import {handleSelectChannel} from './switch_channel';

const {chat, controls, signIn} = await startChat();
const {user, channel} = byName(chat);
const benId = user('ben').id;

it('creates a channel with a place in the sidebar, and changes it', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    // The category check below reads the sidebar from the store, so this has to be loaded first.
    await ben.dispatch(fetchMyCategories(ben.teamId));
    const draft = {team_id: ben.teamId, type: 'P', name: 'garden', display_name: 'Garden'} as const;
    const {data} = await ben.dispatch(createChannel(draft, benId));
    const id = data?.id ?? '';
    expect(getMyChannelMember(ben.getState(), id)?.roles).toBe('channel_user channel_admin');
    const [category] = getCategoriesWhere(ben.getState(), ({channel_ids}) => channel_ids.includes(id));
    expect(category?.type).toBe('channels');
    // The draft has a fixed URL name, which is taken now. `createChannel` does not try another
    // one, unlike `handleCreateChannel`.
    expect((await ben.dispatch(createChannel(draft, benId))).error).toBeTruthy();

    await ben.dispatch(patchChannel(id, {display_name: 'Orchard'}));
    controls.fail('PUT /channels/:id/patch');
    expect((await ben.dispatch(patchChannel(id, {display_name: 'Forest'}))).error).toBeTruthy();
    // The name comes from the last answer that succeeded; "Forest" was never stored.
    expect(getAllChannels(ben.getState())[id]?.display_name).toBe('Orchard');
    expect(ben.getState().requests.channels.updateChannel.status).toBe('failure');

    await ben.dispatch(updateChannelHeader(id, 'Trees'));
    await ben.dispatch(updateChannelPurpose(id, 'Plants'));
    expect(getAllChannels(ben.getState())[id]).toMatchObject({header: 'Trees', purpose: 'Plants'});
});

it('opens a new channel unless the user has opened another one meanwhile', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    const create = (display_name: string) =>
        ben.dispatch(handleCreateChannel({team_id: ben.teamId, display_name, type: 'O', purpose: '', header: ''}));
    const {data: pond} = await create('Pond');
    expect(getCurrentChannelId(ben.getState())).toBe(pond?.id);
    // Keeps the creation running while the user opens the first channel again. That later
    // navigation makes `isLatest` false, so "Meadow" is created but not opened.
    controls.hold('POST /channels');
    const meadow = create('Meadow');
    await ben.dispatch(handleSelectChannel(ben.channelId));
    controls.release('POST /channels');
    expect((await meadow).data).toBeTruthy();
    expect(getCurrentChannelId(ben.getState())).toBe(ben.channelId);
});

it('creates a channel whose URL name a renamed channel still has, but none with the same display name', async () => {
    const ben = await enterChannel(await signIn('ben'), 'planning');
    const create = (display_name = 'Harvest') =>
        ben.dispatch(handleCreateChannel({team_id: ben.teamId, display_name, type: 'O', purpose: '', header: ''}));
    const {data: first} = await create();
    // Trimmed and in lower case, both display names are "harvest", so there is no second try with
    // a random URL name.
    expect((await create('harvest ')).error).toBeTruthy();
    // The renamed channel keeps its URL name, but "harvest 2026" now differs from "harvest", so
    // the next creation falls back to a random URL name.
    await ben.dispatch(patchChannel(first?.id ?? '', {display_name: 'Harvest 2026'}));
    expect((await create()).data?.display_name).toBe('Harvest');
});

// Each row has the setting and the channel that is current after archiving: the archived one if it
// can be viewed, or else the town square.
it.each([
    ['true', 'budget'],
    ['false', 'town-square'],
])(
    'archives the current channel, with archived channels viewable: %s',
    async (ExperimentalViewArchivedChannels, shown) => {
        controls.changeConfig({ExperimentalViewArchivedChannels});
        const ada = await enterChannel(await signIn('ada'), 'budget');
        controls.fail('DELETE /channels/:id');
        expect((await ada.dispatch(deleteChannel(ada.channelId))).error).toBeTruthy();
        expect(getCurrentChannelId(ada.getState())).toBe(ada.channelId);
        await ada.dispatch(deleteChannel(ada.channelId));
        expect(getCurrentChannelId(ada.getState())).toBe(channel(shown).id);
        // Both rows archive the same channel on the shared server, so it has to be restored for
        // the next one.
        await ada.client.unarchiveChannel(ada.channelId);
    },
);
