/*
 * Passes untyped attachment data through the reader, then checks the rows built from its fields
 * and the defaults that replace unusable values.
 */
import {expect, it} from 'vitest';
import {groupFieldsIntoRows, readAttachments} from './attachments';

// A third short field finds a row of two and starts a new one. The text "true" isn't the boolean,
// so that field counts as long and stands alone.
it.each([
    [
        [true, true, true],
        [2, 1],
    ],
    [
        [true, false, true],
        [1, 1, 1],
    ],
    [
        [false, true, true],
        [1, 2],
    ],
    [
        ['true', true, true],
        [1, 2],
    ],
])('puts fields with short = %j into rows of %j', (shortness, rows) => {
    const [card] = readAttachments([{fields: shortness.map(short => ({short}))}]);
    expect(groupFieldsIntoRows(card?.fields ?? []).map(row => row.length)).toEqual(rows);
});

it('reads attachments with missing and wrong fields', () => {
    const [card, ...others] = readAttachments([
        null,
        {title: {a: 1}, text: 0, fields: [{value: 17}, null], actions: [{id: 'x'}, {id: 'y', name: 'Y', options: {}}]},
        'text',
    ]);
    expect(others).toEqual([]);
    expect(card).toMatchObject({title: '', text: '0', fields: [{value: '17'}], actions: [{id: 'y', options: []}]});
    expect(readAttachments({})).toEqual([]);
});
