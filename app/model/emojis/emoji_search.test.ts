/*
 * Checks the fuzzy search together with the input filter, including the order of the results.
 */
import {expect, it} from 'vitest';
import {filterEmojiSearchInput, searchEmojis} from './emoji_search';

const NAMES = ['foggy', 'clap', 'crossed_flags', 'heart', 'heart_eyes', 'thumbsup', 'white_check_mark', 'yellow_heart'];

// "hart" has 4 characters and allows a span of 4 + 1 = 5, which "heart" just fits. A lone ":" is
// filtered to nothing and finds nothing.
it.each<[string, string[]]>([
    ['Heart', ['heart', 'heart_eyes', 'yellow_heart']],
    [':heart', ['heart', 'heart_eyes', 'yellow_heart']],
    [':heart:', ['heart', 'heart_eyes', 'yellow_heart']],
    ['hart', ['heart', 'heart_eyes', 'yellow_heart']],
    ['thumsup', ['thumbsup']],
    ['white check', ['white_check_mark']],
    ['.*', []],
    [':', []],
])('finds emoji for "%s"', (text, expected) => {
    expect(searchEmojis(NAMES, filterEmojiSearchInput(text))).toEqual(expected);
});
