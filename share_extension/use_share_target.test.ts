/*
 * Runs the hook for a signed-in user and checks that it loads the channels of a newly chosen team
 * by itself and then settles on the team's default channel.
 */
import '../test/support/local_storage';
import {expect, it} from 'vitest';
import {byName} from '../server/chat/by_name';
import {startChat} from '../test/support/chat';
import {enterChannel} from '../test/support/enter_channel';
import {runHook} from '../test/support/run_hook';
import {getExtensionSortedPublicChannels} from './pickers/team_channels';
import {useShareTarget} from './use_share_target';

const {chat, signIn} = await startChat();

it('loads the channels of a team that was chosen while they could not be loaded', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const getTarget = runHook(ada, useShareTarget);
    await expect.poll(getTarget).toMatchObject({channel: {name: 'planning'}});
    const teamId = byName(chat).team('beta').id;
    // An empty id means that no channel is chosen, so the hook takes its channel from those the
    // store has for the team.
    getTarget().change({teamId, channelId: ''});
    await ada.until(state => getExtensionSortedPublicChannels(state, teamId).length > 0);
    await expect.poll(getTarget).toMatchObject({channel: {name: 'town-square', team_id: teamId}});
});
