/*
 * Checks that a round trip through `transformSet` restores the slice.
 */
import {expect, it} from 'vitest';
import {transformSet} from './transform_set';

it('converts the sets of a slice to lists and back', () => {
    const slice = {pending: new Set(['a', 'b']), profilesInTeam: {t: new Set(['ann'])}, mySessions: ['c']};
    // "channelsInTeam" is missing from the slice and must not be added. "mySessions" is not
    // listed, so its list must not become a set on the way back.
    const fields = ['pending', 'profilesInTeam', 'channelsInTeam'];
    const stored = transformSet(slice, fields);
    expect(stored).toEqual({pending: ['a', 'b'], profilesInTeam: {t: ['ann']}, mySessions: ['c']});
    expect(transformSet(stored, fields, false)).toEqual(slice);
});
