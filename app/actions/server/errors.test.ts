/*
 * Logs one error of each kind through a signed-in app, then checks what the store keeps and
 * whether the server's log gets an entry.
 */
import {expect, test, vi} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {startChat} from '../../../test/support/chat';
import {logError} from './errors';
import {loadConfig} from './load_config';

const chat = await startChat();
const url = `${chat.url}/api/v4/posts`;
const failure = (fields: object) => new ServerRequestError(chat.url, {url, ...fields});

/**
 * `JSON.stringify` throws on an object that contains itself, so this error can only be sent and
 * stored as a copy without the cycle.
 */
const circular: Record<string, unknown> = {code: 7};
circular.self = circular;

test.each([
    ['a script error', new Error('Oops'), 'Oops', true],
    ['an error with a circular reference', Object.assign(new Error('Loop'), {circular}), 'Loop', true],
    ['a thrown value that is not an error', 'Oops', 'Oops', true],
    ['an error response', failure({message: 'No', server_error_id: 'a.b', status_code: 403}), 'No', false],
    ['a lost connection', failure({message: 'Gone', details: new TypeError('Failed to fetch')}), 'Gone', false],
    ['an expired session', failure({server_error_id: 'api.context.session_expired.app_error'}), undefined, false],
])('logs $0 as "$2", sent to the server: $3', async (_what, error, message, isTold) => {
    // The client sends errors only while the server's configuration enables it. Without this step
    // no row could reach the server's log.
    chat.controls.changeConfig({EnableDeveloper: 'true'});
    const app = await chat.signIn('ada');
    await app.dispatch(loadConfig());
    // Resetting the spy drops the calls counted in earlier rows.
    const serverLog = vi.spyOn(console, 'info').mockReset().mockReturnValue();
    await app.dispatch(logError(error));

    const {errors} = app.getState();
    expect(errors.map(entry => (entry.error as Error).message)).toEqual(message === undefined ? [] : [message]);
    expect(() => JSON.stringify(errors)).not.toThrow();
    expect(serverLog).toHaveBeenCalledTimes(isTold ? 1 : 0);
});
