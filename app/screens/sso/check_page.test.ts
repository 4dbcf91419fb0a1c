/*
 * Runs `checkPage` on a table of pages and compares the whole result. Each row gives a sign-on, an
 * address, the text of the page and the cookies. The rows cover each outcome: tokens, an error, or
 * undefined while the sign-on goes on.
 */
import {expect, test} from 'vitest';
import {checkPage} from './check_page';

/**
 * With a path in the address, the last page has to match `/chat/signup/gitlab/complete`, and the
 * `url` beside the tokens has to keep `/chat`.
 */
const SERVER = 'https://example.org/chat';
const oauth = {serverUrl: SERVER, completeUrlPath: '/signup/gitlab/complete', ssoType: 'GITLAB'};
const saml = {serverUrl: SERVER, completeUrlPath: '/login/sso/saml', ssoType: 'SAML'};

const complete = `${SERVER}/signup/gitlab/complete`;
const errorResponse = JSON.stringify({id: 'api.oauth', message: 'Not today', status_code: 401});
const session = {HVAUTHTOKEN: 'token', HVCSRF: 'csrf'};
const signedIn = {tokens: {token: 'token', csrf: 'csrf', url: SERVER}};

test.each([
    ['the last page', oauth, `${complete}?code=1`, '', session, signedIn],
    ['the last page before the session exists', oauth, complete, '', {}, undefined],
    ['the last page with an error', oauth, complete, errorResponse, {}, {error: 'Not today'}],
    ['the last page with a session that the browser hides', oauth, complete, '', {HVCSRF: 'csrf'}, {error: ''}],
    [
        'another page with the last one in its query',
        oauth,
        `https://evil.example/?next=${complete}`,
        '',
        session,
        undefined,
    ],
    ['the first page of SAML', saml, `${SERVER}/login/sso/saml?action=mobile`, '', session, undefined],
    ['the last page of SAML', saml, `${SERVER}/login/sso/saml`, '', session, signedIn],
])('%s', async (_, signOn, url, text, cookies: Record<string, string>, result) => {
    // The cookies are looked up by name alone, so the address shows only in the `url` of the
    // result.
    expect(await checkPage({url, text}, signOn, async (_url, name) => cookies[name])).toEqual(result);
});
