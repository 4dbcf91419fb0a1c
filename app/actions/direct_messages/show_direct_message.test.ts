/*
 * Checks that showing or closing a conversation changes its sidebar preference, by dispatching the
 * actions against a test chat server. The first test shows a hidden group channel and waits for
 * its data. The second closes an open direct channel twice, first with a failing save and then
 * with a working one, and compares the place in the app with the preference.
 */
import {expect, it} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {getDirectChannelName} from '@/model/channels/channels';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {get} from '@/store/selectors/settings/preferences';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {closeDMChannel} from './close_direct_message';
import {makeGroupMessageVisibleIfNecessary} from './show_direct_message';

const {chat, controls, signIn} = await startChat();
const {channel, user} = byName(chat);

it('shows a closed conversation again, with its members', async () => {
    const ada = await signIn('ada');
    const group = (await ada.client.getMyChannels(channel('planning').team_id, false, 0)).find(
        ({type}) => type === 'G',
    );
    const id = group?.id ?? '';
    await ada.dispatch(makeGroupMessageVisibleIfNecessary(id));
    expect(get(ada.getState(), 'group_channel_show', id)).toBe('true');
    // Showing the channel starts these loads without awaiting them, so the membership and the
    // three profiles may arrive after the dispatch has resolved.
    await ada.until(
        ({entities: {channels, users}}) => channels.myMembers[id] && users.profilesInChannel[id]?.size === 3,
    );
});

it('opens the default channel when the current conversation is closed, and reports a failure', async () => {
    const ada = await openTeam({signIn}, 'ada');
    const direct = getAllChannels(ada.getState())[ada.idOf(getDirectChannelName(user('ada').id, user('ben').id))];
    if (!direct) {
        throw new Error('There is no conversation to close.');
    }
    const isShown = () => get(ada.getState(), 'direct_channel_show', user('ben').id);
    const openAndClose = async () => {
        await ada.dispatch(handleSelectChannel(direct.id));
        expect([ada.getPlace(), isShown()]).toEqual([`alpha/${direct.name}`, 'true']);
        await ada.dispatch(closeDMChannel(direct));
    };
    // Opening it saves the time.
    await ada.dispatch(handleSelectChannel(direct.id));
    // The save of the open time must be over before the fault is set, or it could use up the
    // failure that is meant for closing.
    await ada.settle();
    controls.fail('PUT /users/:id/preferences');
    await openAndClose();
    await expect.poll(() => ada.told).toEqual([expect.objectContaining({title: 'mobile.channel_list.closeDM'})]);

    // The fault covered one request, so this close is saved: the preference turns from "true" to
    // "false", and the app moves to town-square.
    await openAndClose();
    expect([ada.getPlace(), isShown()]).toEqual(['alpha/town-square', 'false']);
});
