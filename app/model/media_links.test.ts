/*
 * Checks how links to images and videos are recognized, and which video id and start second are
 * read from them.
 */
import {expect, it} from 'vitest';
import {getVideoStart, getYouTubeVideoId, isImageLink, isYoutubeLink} from './media_links';

// The query is cut off before the ending is compared, so "format=png" behind a "?" doesn't count,
// while "=jpg" in the path does.
it.each([
    ['https://a.b/c.png?size=2', true],
    ['https://a.b/c?format=png', false],
    ['https://a.b/c=jpg', true],
    ['https://a.b/c.PNG', false],
    ['https://a.b/png', false],
])('detects whether %s is an image', (link, expected) => {
    expect(isImageLink(link)).toBe(expected);
});

// An id has 6 to 11 characters: the "v=1" inside `list` is too short, and "LMN" is cut off.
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

// "1h0m5" adds up to 3600 + 0 + 5 = 3605.
it.each([
    ['?v=a&t=1m30s', 90],
    ['?start=75', 75],
    ['?v=a&time_continue=1h0m5', 3605],
    ['?t=2h', 2],
    ['?v=t', 0],
])('a video link with %s starts at second %i', (link, start) => {
    expect(getVideoStart(link)).toBe(start);
});
