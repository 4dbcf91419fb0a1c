import {expect, test} from 'vitest';
import {getPublicOrigin, isSameOrigin} from './public_origin';

test.each([
    ['http://localhost:8065', {host: 'localhost:8065'}, true],
    ['https://chat.example.org', {host: 'chat.example.org'}, true],
    ['https://chat.example.org', {host: 'chat.example.org:443'}, true],
    ['https://chat.example.org:8443', {host: 'chat.example.org'}, false],
    ['https://chat.example.org', {host: 'inner:80', 'x-forwarded-host': 'chat.example.org, inner'}, true],
    ['http://chat.example.org', {host: 'chat.example.org', 'x-forwarded-proto': 'https, http'}, false],
    ['https://other.example', {host: 'chat.example.org', 'x-forwarded-host': 'a b'}, false],
    ['null', {host: 'chat.example.org'}, false],
    ['https://chat.example.org', {host: 'a b'}, false],
])('for a page at %s and the headers %j, the same origin is %s', (origin, headers, expected) => {
    expect(isSameOrigin(origin, getPublicOrigin(headers))).toBe(expected);
});
