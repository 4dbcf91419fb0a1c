/*
 * Plays one long conversation against a chat server and checks after each step that three devices,
 * one of ada's and two of ben's, agree with it. The script runs twice, with collapsed threads
 * disabled and always on, each time on a server of its own. Its steps build on each other: a later
 * one relies on the messages, memberships and open screens that earlier ones left behind. The
 * tablet never acts, so it shows whether changes reach a device that did nothing itself.
 */
import {describe, it} from 'vitest';
import {getDirectChannelName} from '@/model/channels/channels';
import {byName} from '../server/chat/by_name';
import {startChat} from './support/chat';
import {expectInSync} from './support/expect_in_sync';
import {openPerson} from './support/person';

const QUESTION = 'Who comes on Monday?';

describe.each([
    ['in the channel', 'disabled'],
    ['in threads of their own', 'always_on'],
])('with replies %s', async (_where, CollapsedThreads) => {
    const server = await startChat();
    const {user} = byName(server.chat);
    // The name is derived from both user ids, so it has to be worked out for each server anew.
    const direct = getDirectChannelName(user('ada').id, user('ben').id);

    it('keeps the apps of two users on three devices in sync with the server', async () => {
        // This comes before the first device opens, so that all three start under the setting and
        // don't switch to it midway.
        server.controls.changeConfig({CollapsedThreads});
        const ada = await openPerson(server, 'ada');
        const ben = await openPerson(server, 'ben');
        const devices = {ada, ben, 'his tablet': await openPerson(server, 'ben')};
        // Each act is wrapped in a function because a bare promise would start while the list is
        // still being built. The first one does nothing, so the loop also compares the devices as
        // they were opened. Messages are named by their current text: once 'Oh' has been edited,
        // the steps have to say 'Oh, good'.
        const steps: Array<[string, () => unknown]> = [
            ['they come', () => undefined],
            ['both enter', () => Promise.all([ada.enter('planning'), ben.enter('planning')])],
            ['ada writes', () => ada.send(QUESTION, 'planning')],
            ['ben answers', () => ben.send('I do.', 'planning')],
            ['ben goes elsewhere', () => ben.enter('budget')],
            ['ada mentions him', () => ada.send('@ben bring the plan', 'planning')],
            ['she writes to him', () => ada.send('Are you there?', direct)],
            ['he reads it', () => ben.enter(direct)],
            ['he answers', () => ben.send('Yes.', direct)],
            ['she reads it', () => ada.enter(direct)],
            ['they talk', () => Promise.all([ada.send('Good.', direct), ben.send('Well?', direct)])],
            ['she goes back', () => ada.enter('planning')],
            ['he answers a single message', () => ben.answer('Good.', 'Not at all.')],
            ['she answers herself', () => ada.answer(QUESTION, 'Nobody?')],
            ['he comes back', () => ben.enter('planning')],
            ['he opens the thread', () => ben.openThread(QUESTION)],
            ['he answers there', () => ben.answer(QUESTION, 'I said so, @ada')],
            ['she opens it too', () => ada.openThread(QUESTION)],
            ['she answers there', () => ada.answer(QUESTION, 'Oh')],
            ['she corrects it', () => ada.edit('Oh', 'Oh, good')],
            ['he likes it', () => ben.react('Oh, good', 'tada')],
            ['he likes the first post, too', () => ben.react(QUESTION, 'eyes')],
            ['not so much', () => ben.unreact('Oh, good', 'tada')],
            ['she takes it back', () => ada.remove('Oh, good')],
            ['he closes the thread', () => ben.closeThread()],
            ['she answers again', () => ada.answer(QUESTION, '@ben so?')],
            ['he stops following', () => ben.follow(QUESTION, false)],
            ['he follows again', () => ben.follow(QUESTION, true)],
            ['he marks it unread', () => ben.markUnread(QUESTION)],
            ['he marks less unread', () => ben.markUnread('@ben bring the plan')],
            ['she adds to it', () => ada.send('Or Tuesday?', 'planning')],
            ['he goes', () => ben.enter('budget')],
            ['she writes more', () => ada.send('Tuesday then.', 'planning')],
            ['he reads it', () => ben.enter('planning')],
            ['he marks the answers unread', () => ben.markUnread('Nobody?', 'Thread')],
            ['he mutes the channel', () => ben.mute('planning')],
            ['he goes', () => ben.enter('budget')],
            ['she writes', () => ada.send('Wednesday?', 'planning')],
            ['she mentions him', () => ada.send('@ben Wednesday?', 'planning')],
            ['he listens again', () => ben.mute('planning', false)],
            ['he leaves it', () => ben.leave('planning')],
            ['she writes', () => ada.send('Where are you?', 'planning')],
            ['he comes back', () => ben.join('planning')],
            ['he enters', () => ben.enter('planning')],
            ['he says so', () => ben.send('Here I am.', 'planning')],
            ['he leaves while he is there', () => ben.leave('planning')],
            ['he comes again', () => ben.join('planning')],
            ['she removes the question with its thread', () => ada.remove(QUESTION)],
        ];
        for (const [step, act] of steps) {
            await act();
            // The next step starts only when all three devices have passed, so a failure belongs
            // to the step in its label, for example: his tablet after "ben answers".
            await Promise.all(
                Object.entries(devices).map(([name, device]) =>
                    expectInSync(server.chat, device, `${name} after "${step}"`),
                ),
            );
        }
    });
});
