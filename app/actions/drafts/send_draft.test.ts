/*
 * Sends texts from a channel's composer and checks what becomes of the draft, the posted messages,
 * the notices and the scroll position. The texts cover plain messages, mentions of the whole
 * channel, reactions and slash commands. Most tests hold or fail a server route to create the
 * moment that matters, such as a user who types on or changes the channel while a send is under
 * way. The draft must survive until the send has succeeded, and text typed later must not be lost.
 */
import {expect, it} from 'vitest';
import {selectChannel} from '@/actions/channels/channel_view';
import {getPost} from '@/store/selectors/posts/posts';
import {selectDraft} from '@/store/selectors/views';
import {byName} from '../../../server/chat/by_name';
import {addMember} from '../../../server/chat/rules/channels/channel_members';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {createUser} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {saveDraft} from './save_draft';
import {sendDraft} from './send_draft';

const chat = await startChat();
// Four more members make "planning" large enough for the question about notifying everybody.
for (const username of ['finn', 'gwen', 'hugo', 'ines']) {
    addMember(chat.chat, createUser(chat.chat, {username, password: ''}), byName(chat.chat).channel('planning'));
}

async function openComposer() {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const target = {channelId: ada.channelId};
    return {
        ...ada,
        target,
        // Passes on the result of the dispatch, which for a refused command is the error text.
        send: (text: string) => ada.dispatch(sendDraft(target, text)),
        getDraft: () => selectDraft(ada.getState(), ada.channelId)?.draft,
    };
}

/** Opens a channel with so many members that the app asks before it notifies all of them. */
async function openLargeChannel() {
    const ada = await openComposer();
    chat.controls.changeConfig({EnableConfirmNotificationsToChannel: 'true', ExperimentalTimezone: 'true'});
    // Puts the changed settings into the store before the first send, which depends on them.
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: await ada.client.getClientConfigOld()});
    return ada;
}

it('keeps the draft until the user confirms, and sends it once', async () => {
    const ada = await openLargeChannel();
    const answers: Array<(isConfirmed: boolean) => void> = [];
    // Keeps each question open until the test calls its stored resolver, which leaves time for a
    // second send.
    ada.services.ask = () => new Promise(resolve => answers.push(resolve));
    const refused = ada.send('@all lunch');
    await expect.poll(() => answers).toHaveLength(1);
    // This send resolves while the first question is still open, and asks nothing itself. A second
    // question could lead to the message being posted twice.
    await ada.send('@all lunch');
    expect(answers).toHaveLength(1);
    answers[0]?.(false);
    await refused;
    // The test has saved no draft itself, so this text was stored by the send.
    expect(ada.getDraft()).toBe('@all lunch');
    expect(ada.getMessages()).not.toContain('@all lunch');

    ada.services.ask = async () => true;
    await ada.send('@all lunch');
    expect(ada.getDraft()).toBe('');
    expect(ada.getMessages().filter(message => message === '@all lunch')).toHaveLength(1);
});

it('sends the text with what was typed before the question was shown', async () => {
    const ada = await openLargeChannel();
    const route = 'GET /channels/:id/stats';
    // Stops the send at the member count, before the question is shown.
    chat.controls.hold(route);
    const sending = ada.send('@all tea');
    // Plays the composer, which saves its latest text on this event. The longer text must replace
    // the one that was passed to `send`.
    ada.events.on('SAVE_DRAFTS', () => ada.dispatch(saveDraft(ada.target, '@all tea at four')));
    chat.controls.release(route);
    await sending;
    expect(ada.getDraft()).toBe('');
    expect(ada.getMessages().filter(message => message.startsWith('@all tea'))).toEqual(['@all tea at four']);
});

it('does not scroll a channel that the user has opened before the message was posted', async () => {
    const ada = await openLargeChannel();
    const scrolled: string[] = [];
    ada.events.on('scroll-to-bottom', screen => scrolled.push(screen));
    const route = 'GET /channels/:id/stats';
    chat.controls.hold(route);
    const sending = ada.send('@all dinner');
    ada.dispatch(selectChannel(byName(chat.chat).channel('budget').id));
    chat.controls.release(route);
    await sending;
    expect(scrolled).toEqual([]);
    // Back in the channel, a plain message does scroll, which proves that the listener works and
    // that the empty list above means something.
    ada.dispatch(selectChannel(ada.channelId));
    await ada.send('Bye');
    expect(scrolled).toEqual(['Channel']);
});

it('scrolls to the answer to a command, but not after a command without one', async () => {
    const ada = await openComposer();
    await connect(ada);
    const scrolled: string[] = [];
    ada.events.on('scroll-to-bottom', screen => scrolled.push(screen));
    await ada.send('/away');
    const {chat: server} = chat;
    const {channel, user} = byName(server);
    // A post by somebody else must not be taken for the answer to "/away". Waiting until it has
    // arrived keeps the check for no scrolling from passing too early.
    const {id} = createPost(server, user('ben'), {channel_id: channel('planning').id, message: 'Are you away?'});
    await ada.until(state => getPost(state, id));
    expect(scrolled).toEqual([]);
    for (const command of ['/sensors', '/me waves']) {
        await ada.send(command);
        // `splice(0)` empties the list on each attempt, so every command has to cause its own
        // scroll.
        await expect.poll(() => scrolled.splice(0)).toEqual(['Channel']);
    }
});

it('keeps a reaction that could not be sent, and tells the user', async () => {
    const ada = await openComposer();
    chat.controls.fail('POST /reactions', 503);
    await ada.send('+:tada:');
    expect(ada.getDraft()).toBe('+:tada:');
    expect(ada.told).toEqual([expect.objectContaining({title: 'mobile.reaction_list.title'})]);
    // The fault applied to one request, so the same text now goes through and the draft is
    // cleared.
    await ada.send('+:tada:');
    expect(ada.getDraft()).toBe('');
});

it('clears the draft after a successful command, unless the user has typed more', async () => {
    const ada = await openComposer();
    expect(await ada.send('/NONSENSE')).toContain('nonsense');
    expect(ada.getDraft()).toBe('/NONSENSE');
    await ada.send('/SHRUG');
    expect(ada.getDraft()).toBe('');

    chat.controls.hold('POST /commands/execute');
    const sending = ada.send('/shrug');
    // Changes the draft while the command is running. It no longer equals the text that was sent,
    // so success must not clear it.
    ada.dispatch(saveDraft(ada.target, 'And then'));
    chat.controls.release('POST /commands/execute');
    await sending;
    expect(ada.getDraft()).toBe('And then');
});

it('says so if a command could not end the out-of-office status', async () => {
    const ada = await openComposer();
    const {id: user_id} = byName(chat.chat).user('ada');
    // Sets the status in the store only, so that "/online" has an out-of-office status to end.
    ada.dispatch({type: 'RECEIVED_STATUS', data: {user_id, status: 'ooo'}});
    chat.controls.fail('PUT /users/:id/status');
    await ada.send('/online');
    await expect.poll(() => ada.told).toHaveLength(1);
});
