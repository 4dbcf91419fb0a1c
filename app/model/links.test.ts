/*
 * Checks the link helpers with tables of inputs and expected results, including texts that merely
 * resemble URLs and have to come back unchanged.
 */
import {expect, it} from 'vitest';
import {addProtocol, getScheme, normalizeLinkText, normalizeProtocol} from './links';

it.each([
    ['HTTPS://Chat.Example.com', 'https://Chat.Example.com'],
    ['/Sales/pl/x', '/Sales/pl/x'],
])('lower-cases only the scheme of %s', (url, normal) => {
    expect(normalizeProtocol(url)).toBe(normal);
});

// A port doesn't count as a scheme here: "example.com:8080" has a dot before its colon, so it
// matches as a host. "mailto:" and "ada@" reach a colon or "@" before any dot and stay as they
// are.
it.each([
    ['www.example.com/plan', 'http://www.example.com/plan'],
    ['example.com:8080', 'http://example.com:8080'],
    ['https://example.com', 'https://example.com'],
    ['mailto:ada@example.com', 'mailto:ada@example.com'],
    ['/no/host.html', '/no/host.html'],
    ['ada@example.com', 'ada@example.com'],
])('adds a missing protocol to %s', (link, url) => {
    expect(addProtocol(link)).toBe(url);
});

it.each([
    ['HTTPS://Example.com', 'https://example.com/'],
    ['WWW,example.com', 'www.example.com'],
    ['Note: the plan', 'Note: the plan'],
])('writes URLs in the texts of links in the standard form: %s', (text, normal) => {
    expect(normalizeLinkText(text)).toBe(normal);
});

it.each([
    ['mailto:a@b.c', 'mailto'],
    ['example.com:8065/x', 'example.com'],
    ['/no/scheme', undefined],
    ['see x-app+1.0:now', 'x-app+1.0'],
])('finds the scheme of %s', (url, scheme) => {
    expect(getScheme(url)).toBe(scheme);
});
