/*
 * Counts how often `withRetry` makes a call that fails every time with the same status.
 */
import {expect, it, vi} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {startChat} from '../../test/support/chat';
import {callServer, withRetry} from './server_call';

const {signIn} = await startChat();
const {dispatch} = await signIn('ada');

// Four attempts are the first call and three repeats. A 404 is permanent, so it ends after one.
it.each([
    [404, 1],
    [429, 4],
    [500, 4],
])('repeats a request unless the server refuses it: %i', async (status_code, attempts) => {
    const call = vi.fn(() => Promise.reject(new ServerRequestError('', {url: '', status_code})));
    await dispatch(withRetry(callServer(call, {report: false})));
    expect(call).toHaveBeenCalledTimes(attempts);
});
