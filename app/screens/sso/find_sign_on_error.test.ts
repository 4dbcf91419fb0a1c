/*
 * Checks that `findSignOnError` returns the server's message only on the page where the sign-on
 * ends. Two rows put the same error text on other pages, where it has to be ignored.
 */
import {expect, test} from 'vitest';
import {findSignOnError} from './find_sign_on_error';

const SERVER = 'https://example.org/chat';
const oauth = {serverUrl: SERVER, completeUrlPath: '/signup/gitlab/complete', ssoType: 'GITLAB'};
const saml = {serverUrl: SERVER, completeUrlPath: '/login/sso/saml', ssoType: 'SAML'};

const complete = `${SERVER}/signup/gitlab/complete`;
/**
 * It counts as an error because `id` and `message` are filled and `status_code` isn't 200.
 */
const error = JSON.stringify({id: 'api.oauth', message: 'Not today', status_code: 401});

test.each([
    ['the last page', oauth, `${complete}?code=1`, '', undefined],
    ['the last page with an error', oauth, `${complete}?code=1`, error, 'Not today'],
    ['another page with the last one in its query', oauth, `https://evil.example/?${complete}`, error, undefined],
    ['the first page of SAML', saml, `${SERVER}/login/sso/saml?action=mobile`, error, undefined],
    ['the last page of SAML', saml, `${SERVER}/login/sso/saml`, error, 'Not today'],
])('%s', (_, signOn, url, text, result) => {
    expect(findSignOnError({url, text}, signOn)).toBe(result);
});
