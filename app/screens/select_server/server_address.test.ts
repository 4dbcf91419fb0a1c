import {expect, test} from 'vitest';
import {sanitizeUrl} from './server_address';

test.each([
    ['chat.example.org/', 'https://chat.example.org'],
    ['localhost:8065', 'https://localhost:8065'],
    ['http://ada:key@chat.example.org:8065/team/?a=b#c', 'https://chat.example.org:8065/team'],
    [' https://chat. example.org ', 'https://chat.example.org'],
    ['ftp://files.example.org', 'ftp://files.example.org'],
    ['chat.example.org:99999', ''],
])('"%s" stands for "%s"', (typed, address) => {
    expect(sanitizeUrl(typed)).toBe(address);
});

test('plain http stays where it is wanted, and is added nowhere', () => {
    expect(sanitizeUrl('http://chat.example.org', true)).toBe('http://chat.example.org');
    expect(sanitizeUrl('chat.example.org', true)).toBe('https://chat.example.org');
});
