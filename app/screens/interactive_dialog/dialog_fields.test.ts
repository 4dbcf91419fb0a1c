/*
 * Checks that a dialog element's default survives the way through a form: `toFieldSpec` turns the
 * element into a field, and that field's untouched value goes through `toSubmission`.
 */
import {expect, it} from 'vitest';
import type {DialogElement} from '@/model/integrations';
import {toFieldSpec, toSubmission} from './dialog_fields';

const options = [
    {text: 'One', value: '1'},
    {text: 'Two', value: '2'},
];

// Each row holds the element's properties, the part of the field that must match, and the answer
// sent. The number default '40' stays a string in the field but is sent as 40; the select default
// '3' matches no option, so both are null.
it.each<[Partial<DialogElement>, object, unknown]>([
    [{type: 'text'}, {type: 'text', maxLength: 150, value: null}, null],
    [{type: 'text', max_length: 20, default: 'a'}, {maxLength: 20, value: 'a'}, 'a'],
    [{type: 'text', subtype: 'number', default: '40'}, {subtype: 'number', value: '40'}, 40],
    [{type: 'textarea'}, {subtype: 'textarea', maxLength: 3000}, null],
    [{type: 'select', options, default: '2'}, {value: options[1]}, '2'],
    [{type: 'select', options, default: '3'}, {value: null}, null],
    [
        {type: 'select', data_source: 'users', default: 'id'},
        {dataSource: 'users', value: {text: '', value: 'id'}},
        'id',
    ],
    [{type: 'radio', options, default: '1'}, {type: 'radio', value: options[0]}, '1'],
    [{type: 'bool', default: 'True'}, {type: 'bool', value: true}, true],
    [{type: 'bool', default: 'yes'}, {value: false}, false],
    [{type: 'sketch', default: 'x'}, {type: 'hidden', value: 'x'}, 'x'],
])('shows %j as %j, and sends %j', (given, field, answer) => {
    // `given` comes last so that its type replaces the empty one.
    const element = {name: 'it', display_name: 'It', type: '', ...given};
    const spec = toFieldSpec(element);
    expect(spec).toMatchObject(field);
    expect(toSubmission([element], {it: spec.value})).toEqual({it: answer});
});
