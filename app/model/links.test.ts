import {expect, it} from 'vitest';
import {
    addProtocol,
    getScheme,
    getVideoStart,
    getYouTubeVideoId,
    isImageLink,
    isYoutubeLink,
    normalizeLinkText,
    normalizeProtocol,
} from './links';

it.each([
    ['HTTPS://Chat.Example.com', 'https://Chat.Example.com'],
    ['/Sales/pl/x', '/Sales/pl/x'],
])('lower-cases only the scheme of %s', (url, normal) => {
    expect(normalizeProtocol(url)).toBe(normal);
});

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

it.each([
    ['https://a.b/c.png?size=2', true],
    ['https://a.b/c?format=png', false],
    ['https://a.b/c=jpg', true],
    ['https://a.b/c.PNG', false],
    ['https://a.b/png', false],
])('detects whether %s is an image', (link, expected) => {
    expect(isImageLink(link)).toBe(expected);
});

it.each([
    ['https://www.youtube.com/watch?v=abc_DEF-123&t=5', true, 'abc_DEF-123'],
    ['http://m.youtube.com/watch?list=v=1&v=abcdefghijk', true, 'abcdefghijk'],
    ['https://youtu.be/abcdefghijkLMN', true, 'abcdefghijk'],
    ['https://youtube.com/embed/abcdef', true, 'abcdef'],
    ['https://youtube.com/user/ann/u/1/abcdef', true, ''],
    ['https://youtube.com.example.org/watch?v=abcdef', false, ''],
    ['https://youtube.com/about', false, ''],
])('finds the video id in %s', (link, isVideo, id) => {
    expect([isYoutubeLink(link), getYouTubeVideoId(link)]).toEqual([isVideo, id]);
});

it.each([
    ['?v=a&t=1m30s', 90],
    ['?start=75', 75],
    ['?v=a&time_continue=1h0m5', 3605],
    ['?t=2h', 2],
    ['?v=t', 0],
])('a video link with %s starts at second %i', (link, start) => {
    expect(getVideoStart(link)).toBe(start);
});
