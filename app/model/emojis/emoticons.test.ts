/*
 * Checks that emoticons, with or without a hyphen or HTML escapes, lead to names in the emoji
 * table.
 */
import {expect, it} from 'vitest';
import {getEmojiByName} from './emoji_table';
import {getEmoticonName} from './emoticons';

it('has an emoji for each emoticon', () => {
    const emoticons =
        ":) ;-) :O :-] :D X-D :p :[ :-@ :( :’( :'-( :/ :-S :| :$ :-x <3 &lt;/3 :-`( :&#x27;( :&#39;(".split(' ');
    // Keeps the emoticons without an emoji, so a failure lists them.
    expect(emoticons.filter(emoticon => !getEmojiByName(getEmoticonName(emoticon) ?? ''))).toEqual([]);
    expect([':-)', '&lt;3', ':x)'].map(getEmoticonName)).toEqual(['slightly_smiling_face', 'heart', undefined]);
});
