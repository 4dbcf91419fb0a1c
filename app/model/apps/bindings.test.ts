/*
 * Checks how bindings and forms sent by apps are cleaned. The binding tests build small trees from
 * `leaf` and `top` and pass them through `validateBindings`, which handles inheritance, filtering
 * and order. The last test calls `cleanForm` directly.
 */
import {describe, expect, it} from 'vitest';
import {cleanForm, validateBindings} from './bindings';
import type {AppBindingRecord, AppFieldRecord} from './types';

const call = {path: '/do'};
/**
 * Label, location and app id start empty, so whatever a cleaned leaf has in them was inherited or
 * derived.
 */
const leaf = (fields: Partial<AppBindingRecord>) => ({label: '', location: '', app_id: '', ...fields});
/**
 * `location` and `bindings` come after the spread, so `fields` can't override them.
 */
const top = (location: string, bindings: AppBindingRecord[], fields: Partial<AppBindingRecord> = {}) => ({
    ...leaf({app_id: 'app', call, ...fields}),
    location,
    bindings,
});
const labels = (bindings?: AppBindingRecord[]) => bindings?.map(({label}) => label);

describe('validateBindings', () => {
    it('lets children inherit calls, forms and app ids without changing its input', () => {
        const form = {fields: [{name: 'who', type: 'user'}]};
        const sent = [
            top('/command', [leaf({label: 'ask', location: 'ask', form, bindings: [leaf({location: 'me'})]})]),
        ];
        // A deep copy, since a change made in place would also show in `sent` and go unnoticed.
        const before = structuredClone(sent);

        const [command] = validateBindings(sent);

        // "me" gets its label from its own location, the form from "ask", and the app id and call
        // from the top through "ask". Each level adds its part to the path.
        expect(command?.bindings?.[0]?.bindings).toEqual([
            {app_id: 'app', location: '/command/ask/me', label: 'me', call, form},
        ]);
        expect(sent).toEqual(before);
    });

    it.each([
        ['/command', ['a', 'b']],
        ['/post_menu', ['a', 'a', 'b c', 'b']],
    ])('keeps the valid labels under %s', (location, kept) => {
        // Under "/command", the second "a" is a repeat and "b c" has a space, while a post menu
        // keeps both. The fourth leaf is labeled by its location, and the last has nothing to be
        // labeled by.
        const sent = top(location, [
            leaf({label: 'a'}),
            leaf({label: 'a'}),
            leaf({label: 'b c'}),
            leaf({location: 'b'}),
            leaf({}),
        ]);
        expect(labels(validateBindings([sent])[0]?.bindings)).toEqual(kept);
    });

    it('drops bindings without a call, and parents without children', () => {
        const callable = leaf({label: 'form', form: {call}});
        const sent = top('/command', [
            leaf({label: 'dead'}),
            leaf({label: 'parent', bindings: [leaf({label: 'dead'})]}),
        ]);
        // `top` adds a call that the children would inherit, which would make "dead" usable.
        // Without it, "parent" loses its only child, and then the top binding has none left.
        // "form" stays because its form has a call.
        delete sent.call;
        expect(validateBindings([sent])).toEqual([]);
        expect(labels(validateBindings([{...sent, bindings: [...sent.bindings, callable]}])[0]?.bindings)).toEqual([
            'form',
        ]);
    });

    it('sorts by location and drops unknown locations', () => {
        const sent = ['/command', '/in_post', '/channel_header', '/post_menu'].map(place =>
            top(place, [leaf({label: 'x'})]),
        );
        expect(validateBindings(sent).map(({location}) => location)).toEqual([
            '/post_menu',
            '/channel_header',
            '/command',
        ]);
        expect(validateBindings(null)).toEqual([]);
    });
});

it('drops invalid and repeated fields and options of a form', () => {
    const select = (name: string, options: AppFieldRecord['options']) => ({name, type: 'static_select', options});
    const option = (label: string, value: string) => ({label, value});
    // "two" repeats the label "x", and "none" loses its only option. In "some", the second option
    // repeats the label "A" and the third the value "1". The last has no label, so its value "3"
    // is compared instead.
    const {fields} = cleanForm({
        fields: [
            {name: 'a b', type: 'text'},
            {name: '', type: 'text'},
            {name: 'one', type: 'text', label: 'x'},
            {name: 'two', type: 'text', label: 'x'},
            select('none', [option('', '')]),
            select('some', [option('A', '1'), option('A', '2'), option('B', '1'), option('', '3')]),
        ],
    });
    expect(fields).toEqual([
        {name: 'one', type: 'text', label: 'x'},
        select('some', [option('A', '1'), option('', '3')]),
    ]);
});
