import {expect, it} from 'vitest';
import {clearStore} from '@/actions/session/remove_user_data';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {openDraftText} from './use_draft_text';
import {useSendMessage} from './use_send_message';

const chat = await startChat();

it('shows no alert if the user signs out while a message is being sent', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    chat.controls.changeConfig({EnableConfirmNotificationsToChannel: 'true'});
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: await ada.client.getClientConfigOld()});
    const target = {channelId: ada.channelId};
    const draft = openDraftText(ada, target);
    draft.setValue('@all tea');
    const message = runHook(ada, () => useSendMessage(target, draft, []));
    await expect.poll(() => message()?.canSubmit).toBe(true);

    const route = 'GET /channels/:id/stats';
    chat.controls.hold(route);
    const sending = message().handleSendMessage();
    ada.dispatch(clearStore());
    chat.controls.release(route);
    await sending;
    expect(ada.told).toEqual([]);
});
