/*
 * Checks which links `matchDeepLink` resolves to a target in the app and which give null, then how
 * `getURLAndMatch` chooses the server. The server's URL has a base path, so sharing the host alone
 * is not enough for a match. The table tests pass their servers as arguments, and only the last
 * test relies on the shared `RuntimeState`.
 */
import {expect, it} from 'vitest';
import {RuntimeState} from '@/runtime_state';
import {getURLAndMatch, matchDeepLink} from './deep_links';

const SERVER = 'https://chat.example.com/team';

it.each([
    [`${SERVER}/sales/channels/town-square?a=/b`, {type: 'channel', teamName: 'sales', channelName: 'town-square'}],
    ['/sales/pl/abc123/more', {type: 'permalink', teamName: 'sales', postId: 'abc123'}],
    [`${SERVER}/sales/messages/@jane/`, {type: 'dmchannel', teamName: 'sales', userName: 'jane'}],
    [`${SERVER}/sales/messages/xyz#a`, {type: 'groupchannel', teamName: 'sales', id: 'xyz'}],
    [`${SERVER}/plugins/poll/page`, {type: 'plugin', id: 'poll'}],
    ['halvane://chat.example.com/team/sales/pl/abc', {type: 'permalink', teamName: 'sales', postId: 'abc'}],
    ['http://chat.example.com/team/sales/pl/abc', {type: 'permalink', teamName: 'sales', postId: 'abc'}],
])('parses %s', (url, match) => {
    expect(matchDeepLink(url, SERVER, 'https://site.example.com')).toEqual(match);
    expect(matchDeepLink(url, 'https://app.example.com', SERVER)).toEqual(match);
    expect(matchDeepLink(url, '', SERVER)).toEqual(match);
    // Without a server even a link that starts with "/" has nothing to be relative to.
    expect(matchDeepLink(url, '', '')).toBeNull();
});

// The host is compared with its case and must be followed by the whole base path and a slash,
// which rules out "CHAT" and "/teams". Parent segments are refused in plain and in percent-encoded
// form.
it.each([
    `${SERVER}/plugins/poll`,
    `${SERVER}/sales`,
    'https://chat.example.com/plugins/poll/page',
    'https://CHAT.example.com/team/sales/pl/abc',
    'https://evil.example.org/chat.example.com/team/plugins/poll/page',
    'https://evil.example.org/?to=https://chat.example.com/team/plugins/poll/page',
    'https://chat.example.com@evil.example.org/team/plugins/poll/page',
    'https://chat.example.com/teams/sales/pl/abc',
    'javascript://chat.example.com/team/plugins/poll/%0aalert(1)',
    '//evil.example.org/plugins/poll/page',
    `${SERVER}/plugins/poll/../../../other/page`,
    `${SERVER}/plugins/poll/%2E%2e\\..\\..\\other/page`,
])('leaves %s to the browser', url => {
    expect(matchDeepLink(url, SERVER, '')).toBeNull();
});

it('parses a link with the URL of the current server', () => {
    RuntimeState.currentServerUrl = SERVER;
    const url = `${SERVER}/sales/pl/abc`;
    // The server argument is empty and the site URL differs, so the match can only come from
    // `currentServerUrl`.
    expect(getURLAndMatch(url.replace('https', 'HTTPS'), '', 'https://site.example.com')).toEqual({
        url,
        match: {type: 'permalink', teamName: 'sales', postId: 'abc'},
    });
    expect(getURLAndMatch('')).toEqual({});
});
