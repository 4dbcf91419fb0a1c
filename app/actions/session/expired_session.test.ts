/*
 * Checks which failed requests count as the end of a session.
 */
import {expect, test} from 'vitest';
import {createClient} from '@/client/client';
import {ServerRequestError} from '@/model/server_error';
import {isSessionExpired} from './expired_session';

// The first row meets all conditions, although its host name begins with `login`. Each later row
// breaks just one: the route, the status or the token.
test.each([
    ['https://login.example.org/api/v4/users/me', 401, 'in use', true],
    ['https://chat.example/api/v4/users/login', 401, 'in use', false],
    ['https://chat.example/api/v4/users/me', 403, 'in use', false],
    ['https://chat.example/api/v4/users/me', 401, '', false],
])('%s answers with %i while the token is "%s": session expired %s', (url, status_code, token, ends) => {
    const client = createClient();
    client.setToken(token);
    expect(isSessionExpired(new ServerRequestError('', {url, status_code}), client)).toBe(ends);
});
