/*
 * Runs a command in one channel while another is open, then checks which channel and team the
 * submitted form carries.
 */
import {expect, it, vi} from 'vitest';
import {runCommand} from '@/actions/commands/run_command';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {submitInteractiveDialog} from './submit_dialog';

it('sends a form to the channel of the command that has opened it', async () => {
    const {chat, signIn} = await startChat();
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const {id: channel_id, team_id} = byName(chat).channel('budget');
    await ada.dispatch(runCommand('/trial', {channelId: channel_id}));
    const submit = vi.spyOn(ada.client, 'submitInteractiveDialog');
    // The submission names neither channel nor team. If the action fell back on the current
    // channel, it would send planning instead of budget.
    await ada.dispatch(submitInteractiveDialog({url: '', callback_id: 'trial', state: ''}));
    expect(submit).toHaveBeenCalledWith(expect.objectContaining({channel_id, team_id}));
});
