/*
 * Runs the form and answer shapes on responses written by hand, without a server. One table checks
 * that null entries disappear from lists at several depths, and another that values of a wrong
 * type make the shape throw. The constants are valid records, which the cases spread and then
 * alter in one part.
 */
import {expect, it} from 'vitest';
import {appAnswerShape, appBindingShape, appOptionsShape, dialogAnswerShape, dialogShape} from './form_shapes';
import type {Shape} from './shape';

const option = {label: 'Beans', value: 'beans'};
const menu = {name: 'crop', type: 'static_select', options: [option], value: [option]};
const element = {name: 'crop', display_name: 'Crop', type: 'select', options: [{text: 'Beans', value: 'beans'}]};
const binding = {location: 'order', label: 'Order'};

// The 7 among the bindings goes as well, because `list` skips an invalid entry, whereas
// `strictList` leaves out null but throws for a wrong type. Texts that the dialog lacks come back
// as ''.
it.each<[string, Shape<unknown>, unknown, unknown]>([
    [
        'a form',
        appAnswerShape,
        {form: {fields: [null, {...menu, options: [null, option], value: [null, option]}]}},
        {form: {fields: [menu]}},
    ],
    ['the options of a menu', appOptionsShape, {data: {items: [null, option]}}, {data: {items: [option]}}],
    ['a binding', appBindingShape, {...binding, bindings: [null, binding, 7]}, {...binding, bindings: [binding]}],
    [
        'a dialog',
        dialogShape,
        {dialog: {elements: [null, {...element, options: [null, ...element.options]}]}},
        {dialog: {title: '', introduction_text: '', submit_label: '', elements: [element]}},
    ],
])('leaves out null in %s', (_, shape, answer, expected) => {
    // `toEqual` ignores undefined fields, so a shape may omit an absent optional field or set it
    // to undefined.
    expect(shape(answer)).toEqual(expected);
});

it('accepts any data with an accepted submission, as repeating it would run it twice', () => {
    // The text isn't a record, so `optional` makes `data` undefined instead of throwing.
    expect(appAnswerShape({type: 'ok', data: 'TIC-13'})).toEqual({type: 'ok'});
});

it.each<[string, Shape<unknown>, unknown]>([
    ['a number in place of a text', appAnswerShape, {markdown: 5}],
    ['a record in place of a label', appAnswerShape, {form: {fields: [{...menu, label: {}}]}}],
    ['a text in place of options', appOptionsShape, {data: {items: 'beans'}}],
    ['a number in place of a field’s error', dialogAnswerShape, {errors: {crop: 5}}],
])('rejects %s', (_, shape, answer) => {
    expect(() => shape(answer)).toThrow(TypeError);
});
