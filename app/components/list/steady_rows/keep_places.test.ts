/*
 * Checks `keepPlaces` with sections written as short strings, in which each letter is a row and
 * its own id.
 */
import {expect, test} from 'vitest';
import {keepPlaces} from './keep_places';

/** Reads sections such as "unreads:ab channels:c". */
const parse = (text: string) =>
    text.split(' ').map(section => {
        // "channels:" gives a section without rows.
        const [id = '', rows = ''] = section.split(':');
        return {id, data: [...rows], isOptional: id === 'unreads'};
    });

// In the third case, `a` keeps its place before the new `x`, `c` disappears, and `y` follows `bd`.
test.each([
    ['unreads:a channels:bcd', 'unreads:ca channels:bd', 'unreads:a channels:bcd'],
    ['unreads:ab channels:', 'unreads: channels:ab', 'unreads:ab channels:'],
    ['unreads:a channels:bcd', 'unreads:xa channels:ybd', 'unreads:ax channels:bdy'],
    ['channels:ab', 'unreads:b channels:a', 'channels:ab'],
    ['channels:ab', 'unreads:x channels:ba', 'unreads:x channels:ab'],
    ['unreads:a custom:b channels:c', 'unreads: channels:bc', 'channels:cb'],
])('with %s shown, %s becomes %s', (shown, current, expected) => {
    expect(keepPlaces(parse(shown), parse(current), id => id)).toEqual(parse(expected));
});
