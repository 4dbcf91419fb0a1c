import {expect, test} from 'vitest';
import {sanitizeUrl} from './server_address';

test.each([
    ['chat.example.org/', 'https://chat.example.org'],
    ['localhost:8065', 'https://localhost:8065'],
    ['http://ada:key@chat.example.org:8065/team/?a=b#c', 'https://chat.example.org:8065/team'],
    [' https://chat. example.org ', 'https://chat.example.org'],
    ['ftp://files.example.org', 'ftp://files.example.org'],
    ['chat.example.org:99999', ''],
])('reduces "%s" to "%s"', (typed, address) => {
    expect(sanitizeUrl(typed)).toBe(address);
});

test('keeps plain http if requested, and never adds it', () => {
    expect(sanitizeUrl('http://chat.example.org', true)).toBe('http://chat.example.org');
    expect(sanitizeUrl('chat.example.org', true)).toBe('https://chat.example.org');
});
