/*
 * Checks how `splitAtEmojis` cuts a text into emoji and plain strings.
 */
import {expect, it} from 'vitest';
import {splitAtEmojis} from './emoji_expressions';

const emoji = (emojiName: string, literal: string) => ({emojiName, literal});

// In "12:30:45" a digit follows ":30:", so it is no code. "box" is split because an "x" could
// begin "x-d", and ":)x" stays text because a letter follows the emoticon.
it.each([
    ['Done :tada:', ['Done ', emoji('tada', ':tada:')]],
    ['12:30:45', ['12', ':30', ':45']],
    [':+1: :a:b', [emoji('+1', ':+1:'), ' ', ':a', ':b']],
    ['Nice:-)', ['Nice', emoji('slightly_smiling_face', ':-)')]],
    [':)x', [':)', 'x']],
    [":'( :’-( :`( :&#39;(", [":'(", ':’-(', ':`(', ':&#39;('].flatMap(text => [' ', emoji('cry', text)]).slice(1)],
    ['&lt;/3 <3 X-D', [emoji('broken_heart', '&lt;/3'), ' ', emoji('heart', '<3'), ' ', emoji('laughing', 'X-D')]],
    ['box', ['bo', 'x']],
])('finds the emoji in "%s"', (text, pieces) => {
    expect(splitAtEmojis(text)).toEqual(pieces);
});
