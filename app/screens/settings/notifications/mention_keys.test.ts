import {expect, test} from 'vitest';
import {readMentionKeys, writeMentionKeys} from './mention_keys';

test.each([
    ['bob,@bob', '@bob', true, '@bob,bob'],
    ['bob, @bob', ' @bob', true, '@bob,bob'],
    ['Bob,new york', 'Bob,new york', false, 'Bob,newyork'],
    ['a,,b', 'a,,b', false, 'a,,b'],
    ['会议，发布、a', '会议，发布、a', false, '会议,发布,a'],
    ['bob', '', true, 'bob'],
    ['', '', false, ''],
])('"%s" is read and written', (stored, keywords, usernameMention, written) => {
    const words = readMentionKeys(stored, 'bob');
    expect(words).toEqual({keywords, usernameMention});
    expect(writeMentionKeys(words, 'bob')).toBe(written);
});
