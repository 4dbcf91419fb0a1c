/*
 * Presses sidebar rows of channels that the user is not in yet, and checks which channel is open
 * in the end and what covers the old one meanwhile. Both tests share the chat started at the top,
 * so each creates its own channel in it.
 */
import {expect, it} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getOpeningName} from '@/store/selectors/views';
import {byName} from '../../../server/chat/by_name';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {selectChannel} from './select_channel';

const {chat, controls, signIn} = await startChat();
const {channel, team, user} = byName(chat);

it.each([false, true])('joins a channel and opens it, unless the user opens another one first: %s', async movesOn => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const name = `plot-${movesOn}`;
    const plot = createChannel(chat, user('ben'), {team_id: team('alpha').id, type: 'O', name, display_name: 'Plot'});
    // `fake` sends `selectChannel` down the path that joins first. It returns nothing to wait for,
    // so the results are polled below.
    ada.dispatch(selectChannel(plot.id, {...plot, fake: true}));
    if (movesOn) {
        await ada.dispatch(handleSelectChannel(channel('budget').id));
    }
    // Moving on stops only the opening. The join still goes through, so the membership is expected
    // in both cases.
    await expect.poll(() => getMyChannelMember(ada.getState(), plot.id)).toBeDefined();
    await expect.poll(() => getCurrentChannelId(ada.getState())).toBe(movesOn ? channel('budget').id : plot.id);
});

it('covers the current channel until the one that the user has chosen last is open', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const shed = createChannel(chat, user('ben'), {
        team_id: team('alpha').id,
        type: 'O',
        name: 'shed',
        display_name: 'Shed',
    });
    const cleo = {...shed, id: user('cleo').id, type: 'D', display_name: 'Cleo', fake: true} as const;
    // With both answers held back, the placeholder's delay of 200 ms can run out before either
    // channel opens.
    controls.hold('POST /channels/:id/members');
    controls.hold('POST /channels/direct');
    ada.dispatch(selectChannel(shed.id, {...shed, fake: true}));
    ada.dispatch(selectChannel(cleo.id, cleo));
    await ada.until(state => getOpeningName(state) === 'Cleo');
    // Set up before the first release, so that it reads the current channel as soon as the
    // placeholder is gone.
    const shown = ada.until(state => !getOpeningName(state)).then(() => getCurrentChannelId(ada.getState()));
    // The earlier choice finishes first. It must not take away the placeholder, which now belongs
    // to the later one.
    controls.release('POST /channels/:id/members');
    await ada.until(state => getMyChannelMember(state, shed.id));
    controls.release('POST /channels/direct');
    expect(await shown).not.toBe(channel('planning').id);
});
