/*
 * Checks which words the user gets when a command or an app call fails on the way. Each case swaps
 * the client's fetch for one that fails in its own way, and sends that failure through runCommand,
 * an app submit and an app lookup.
 */
import {expect, it} from 'vitest';
import {doAppCall} from '@/apps/do_app_call';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runCommand} from './run_command';

const MAY_RUN = "The server didn't answer. The command may still run.";
const OFFLINE = 'No internet connection';

const {signIn} = await startChat();
const ada = await enterChannel(await signIn('ada'), 'planning');

const fail = (error: Error) => () => Promise.reject(error);
const respond = (status: number, body: string) => async () => new Response(body, {status});

it.each([
    ['a time-out', fail(new DOMException('', 'TimeoutError')), MAY_RUN, OFFLINE],
    ['a proxy that gives up', respond(504, '<html>Gateway Time-out</html>'), MAY_RUN, OFFLINE],
    ['a lost chat server', respond(502, '{"id":"host.server_unreachable","status_code":502}'), MAY_RUN, OFFLINE],
    ['no network', fail(new TypeError('Failed to fetch')), OFFLINE, OFFLINE],
])('tells that a command may still run after %s', async (_, fetch, forCommands, forLookups) => {
    ada.client.environment.fetch = fetch;
    expect(await ada.dispatch(runCommand('/shrug', {channelId: ada.channelId}))).toBe(forCommands);
    const call = {path: '/order', context: {app_id: 'garden'}};
    expect(await ada.dispatch(doAppCall(call, 'submit'))).toMatchObject({error: {error: forCommands}});
    // A lookup gives the offline text in every case. Only commands and submits warn that something
    // may still run, and not when the fetch itself fails for lack of a network.
    expect(await ada.dispatch(doAppCall(call, 'lookup'))).toMatchObject({error: {error: forLookups}});
});
