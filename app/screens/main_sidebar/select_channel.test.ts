import {expect, it} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {byName} from '../../../server/chat/by_name';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {selectChannel} from './select_channel';

const {chat, signIn} = await startChat();
const {channel, team, user} = byName(chat);

it.each([false, true])('joins a channel and opens it, unless the user opens another one first: %s', async movesOn => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const name = `plot-${movesOn}`;
    const plot = createChannel(chat, user('ben'), {team_id: team('alpha').id, type: 'O', name, display_name: 'Plot'});
    ada.dispatch(selectChannel(plot.id, {...plot, fake: true}));
    if (movesOn) {
        await ada.dispatch(handleSelectChannel(channel('budget').id));
    }
    await expect.poll(() => getMyChannelMember(ada.getState(), plot.id)).toBeDefined();
    await expect.poll(() => getCurrentChannelId(ada.getState())).toBe(movesOn ? channel('budget').id : plot.id);
});
