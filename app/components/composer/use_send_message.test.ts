/*
 * Checks when sending a message asks for confirmation, and that signing out midway leaves no alert
 * behind. The tests run the real hook against a test server and hold back single routes, which
 * shows what the app does before a response arrives. They share one server, whose channel and
 * group are filled before the first test.
 */
import {expect, it, vi} from 'vitest';
import {clearStore} from '@/actions/session/remove_user_data';
import {loadGroupData} from '@/actions/teams/load_team_groups';
import {getChannelMemberCountsByGroup} from '@/store/selectors/channels/channels';
import {byName} from '../../../server/chat/by_name';
import {addMember} from '../../../server/chat/rules/channels/channel_members';
import {createUser} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {openDraftText} from './use_draft_text';
import {useSendMessage} from './use_send_message';

const chat = await startChat();
const {db} = chat.chat;
for (const username of ['finn', 'gwen', 'hugo', 'ines']) {
    addMember(chat.chat, createUser(chat.chat, {username, password: ''}), byName(chat.chat).channel('planning'));
}
db.groups.set('g', {id: 'g', name: 'crew', display_name: 'Crew', allow_reference: true, delete_at: 0});
// Copies the ids of the users that exist now, so this has to come after the loop that creates the
// last four.
db.groupMembers.set('g', new Set(db.users.keys()));

/** Opens the composer of a channel with so many members that the app asks before it notifies all of them. */
async function openComposer(text = '@all tea') {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    chat.controls.changeConfig({EnableConfirmNotificationsToChannel: 'true', ExperimentalTimezone: 'true'});
    // The user has signed in already, so the changed configuration has to be fetched and put into
    // the store by hand.
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: await ada.client.getClientConfigOld()});
    const target = {channelId: ada.channelId};
    const draft = openDraftText(ada, target);
    draft.setValue(text);
    const message = runHook(ada, () => useSendMessage(target, draft, []));
    // The hook reports through its latest render, so the tests wait until that render accepts the
    // text.
    await expect.poll(() => message()?.canSubmit).toBe(true);
    return {ada, message};
}

it('asks at once before it notifies a channel, and names the time zones if they are loaded', async () => {
    const {ada, message} = await openComposer();
    const asked: unknown[] = [];
    // Declines each time, so that the same text can be submitted again below.
    ada.services.ask = async ({values}) => {
        asked.push(values?.timezones);
        return false;
    };
    const route = 'GET /channels/:id/timezones';
    // No time zones can arrive while the route is held, so the first question has to come without
    // them, with a count of 0.
    chat.controls.hold(route);
    await message().handleSendMessage();
    expect(asked).toEqual([0]);
    chat.controls.release(route);
    // Submits again on each poll, because the count becomes 1 only after the released response has
    // reached the store.
    await expect
        .poll(() =>
            message()
                .handleSendMessage()
                .then(() => asked.at(-1)),
        )
        .toBe(1);
});

it('asks at once before it notifies a group, as its members are counted when the channel opens', async () => {
    const {ada, message} = await openComposer('@crew tea');
    await ada.dispatch(loadGroupData());
    // The counts must be in the store before the route is held, or the question could not know
    // them.
    await ada.until(state => getChannelMemberCountsByGroup(state, ada.channelId).g);
    const ask = vi.fn(async () => false);
    ada.services.ask = ask;
    const route = 'GET /channels/:id/member_counts_by_group';
    chat.controls.hold(route);
    await message().handleSendMessage();
    expect(ask).toHaveBeenCalledOnce();
    chat.controls.release(route);
});

it('shows no alert if the user signs out while a message is being sent', async () => {
    const {ada, message} = await openComposer();
    const route = 'GET /channels/:id/stats';
    chat.controls.hold(route);
    const sending = message().handleSendMessage();
    // Runs while the message still waits for the held route, so the rest of the sending meets an
    // emptied store.
    ada.dispatch(clearStore());
    chat.controls.release(route);
    await sending;
    expect(ada.told).toEqual([]);
});
