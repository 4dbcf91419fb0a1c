/*
 * Checks the lookup of emoji by picture and by name, and the order of the result.
 */
import {expect, it} from 'vitest';
import {findSystemEmojis} from './emojis';

it('names the emoji of a message, pictures first', () => {
    const table = {
        Emojis: [{short_name: '+1'}, {name: 'logo'}, {short_name: 'woman_astronaut'}],
        EmojiIndicesByUnicode: new Map([
            ['1f44d', 0],
            ['1f469-200d-1f680', 2],
        ]),
        EmojiIndicesByAlias: new Map([
            ['thumbsup', 0],
            ['logo', 1],
        ]),
    };
    // The astronaut is one picture of three code points. "logo" has no `short_name` and falls back
    // to `name`. The table lacks :party: and the pizza, so they are left out.
    expect(findSystemEmojis('See :logo: 👩‍🚀 :party: 👍 🍕', table)).toEqual(['woman_astronaut', '+1', 'logo']);
});
