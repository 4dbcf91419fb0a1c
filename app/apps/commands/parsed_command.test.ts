/*
 * Checks the command parser from the first slash to the last argument, against a small set of
 * commands and English messages. The `parse` helper runs both passes on a line, and the tables
 * below list lines with what should come out. Finished lines are checked for their values or their
 * error. Unfinished lines are checked for the state, token and field in which the parser stops,
 * since the suggestions are built from these.
 */
import {describe, expect, it} from 'vitest';
import {getTextIn} from '@/i18n/locales';
import type {AppBindingRecord, AppFieldRecord} from '@/model/apps/types';
import {ParsedCommand} from './parsed_command';

/**
 * Covers the ways to reach a field: title and owner by position or flag, urgent by flag only, and
 * note also as the rest of the line. The last two fields cannot be typed, so their flags are
 * refused below.
 */
const FIELDS: AppFieldRecord[] = [
    {name: 'what', type: 'text', label: 'title', position: 1},
    {name: 'who', type: 'user', label: 'owner', position: 2},
    {name: 'urgent', type: 'bool', label: 'urgent'},
    {name: 'note', type: 'text', label: 'note', position: -1},
    {name: 'id', type: 'text', label: 'id', readonly: true},
    {name: 'help', type: 'markdown', label: 'help'},
];

const command = (label: string, more: Partial<AppBindingRecord> = {}): AppBindingRecord => ({
    app_id: 'app',
    location: label,
    label,
    ...more,
});

/**
 * "few" lacks the field for the rest of the line, so a third argument has nowhere to go. "fetched"
 * and "broken" have no form, which makes matchBinding ask the cache.
 */
const BINDINGS = [
    command('Tasks', {
        bindings: [
            command('add', {form: {fields: FIELDS}}),
            command('few', {form: {fields: FIELDS.filter(({position}) => position !== -1)}}),
            command('fetched'),
            command('broken'),
        ],
    }),
    command('/slashed', {form: {fields: []}}),
];

/**
 * The location is built from the labels, not from the typed words, so "/tasks fetched" arrives as
 * "/Tasks/fetched". Any other location gives an error.
 */
const formsCache = {
    getForm: async (location: string) =>
        location === '/Tasks/fetched' ? {form: {fields: FIELDS}} : {error: `No form at ${location}.`},
};

/**
 * The order matters: parseForm reads the form that matchBinding has found, and returns at once if
 * there is none.
 */
async function parse(text: string, autocomplete = false) {
    const parsed = new ParsedCommand(text, formsCache, (id, values = {}) => getTextIn('en', id, values));
    await parsed.matchBinding(BINDINGS, autocomplete);
    return parsed.parseForm(autocomplete);
}

describe('a finished command', () => {
    it.each([
        ['positional arguments', 'x @ben', {what: 'x', who: '@ben'}],
        ['the rest of the line in one field', 'a b c "d" --e ', {what: 'a', who: 'b', note: 'c "d" --e '}],
        ['a flag with two dashes', '--title x', {what: 'x'}],
        ['a flag with one dash', '-title x', {what: 'x'}],
        ['a flag with an em dash, which phones insert for two hyphens', '—title x', {what: 'x'}],
        ['an equals sign with spaces', '--TITLE = x', {what: 'x'}],
        ['a flag without a value', '--title', {what: ''}],
        ['a flag after another flag', '--title --urgent', {what: '--urgent'}],
        ['spaces in quotes', '--title "a - `b`"', {what: 'a - `b`'}],
        ['spaces in backticks', '--title `a "b\\`', {what: 'a "b\\'}],
        ['a quote and a backslash in quotes', '--title "a \\"b\\" \\\\"', {what: 'a "b" \\'}],
        ['the quotes of phone keyboards', '“a b” --note „c d“', {what: 'a b', note: 'c d'}],
        ['other quotes inside quotes', '--title "a “b” c"', {what: 'a “b” c'}],
        ['text directly after a quote', '--title "a"@ben', {what: '@ben'}],
        ['a boolean flag at the end', '--urgent', {urgent: 'true'}],
        ['a boolean flag before another flag', '--urgent --title x', {urgent: 'true', what: 'x'}],
        ['a boolean flag before a word', '--urgent x', {urgent: 'true', what: 'x'}],
        ['a boolean flag with the value false', '--urgent false x', {urgent: 'false', what: 'x'}],
        ['nothing', '', {}],
    ])('reads %s', async (_what, line, values) => {
        // The typed words differ from the labels in case, yet the location keeps the spelling of
        // the labels.
        const parsed = await parse(`/tasks ADD ${line}`);
        expect(parsed.error).toBe('');
        expect(parsed.values).toEqual(values);
        expect(parsed.location).toBe('/Tasks/add');
    });

    it('fetches a missing form, and accepts labels with a slash', async () => {
        expect((await parse('/tasks fetched x')).values).toEqual({what: 'x'});
        expect((await parse('/slashed')).binding?.label).toBe('/slashed');
    });

    // "/nosuch" matches nothing, whereas "/tasks nosuch" stops with Tasks as its binding. It
    // therefore gets the same message as "/tasks" alone.
    it.each([
        ['tasks', 'Command must start with a `/`.'],
        ['/nosuch x', '`/nosuch x`: No matching command found in this workspace.'],
        ['/tasks', 'You must select a subcommand.'],
        ['/tasks nosuch', 'You must select a subcommand.'],
        ['/tasks broken', 'No form at /Tasks/broken.'],
        ['/tasks few a b c', 'Unable to identify argument.'],
        ['/tasks add --nosuch x', 'Command does not accept flag `nosuch`.'],
        ['/tasks add --id x', 'Command does not accept flag `id`.'],
        ['/tasks add --help x', 'Command does not accept flag `help`.'],
        ['/tasks add --title == x', 'Multiple `=` signs are not allowed.'],
        ['/tasks add "a', 'Matching double quote expected before end of input.'],
        ['/tasks add `a', 'Matching tick quote expected before end of input.'],
        ['/tasks add ""', 'empty values are not allowed'],
        ['/tasks add ``', 'empty values are not allowed'],
    ])('refuses %s', async (line, error) => {
        expect(await parse(line)).toMatchObject({state: 'Error', error});
    });
});

/* Suggestions depend on the state in which the parser stops. */
it.each([
    ['/', 'Command', '', 1, undefined],
    ['/tasks ad', 'Command', 'ad', 7, undefined],
    ['/tasks add', 'Command', 'add', 7, undefined],
    ['/tasks add ', 'StartParameter', '', 11, undefined],
    ['/nosuch x', 'EndCommand', 'nosuch', 1, undefined],
    ['/tasks add x', 'EndValue', 'x', 11, 'what'],
    ['/tasks add x ', 'StartParameter', '', 13, 'what'],
    ['/tasks add "x y', 'QuotedValue', 'x y', 11, 'what'],
    ['/tasks add "x"', 'EndQuotedValue', 'x', 11, 'what'],
    ['/tasks add `x', 'TickValue', 'x', 11, 'what'],
    ['/tasks add -', 'Flag', '', 12, undefined],
    ['/tasks add --ti', 'Flag', 'ti', 13, undefined],
    ['/tasks add --owner ', 'FlagValueSeparator', '', 19, 'who'],
    ['/tasks add --urgent t', 'EndValue', 't', 20, 'urgent'],
    ['/tasks add a b c d', 'Rest', 'c d', 15, 'note'],
])('parses the unfinished "%s" to the state %s', async (line, state, incomplete, incompleteStart, field) => {
    // Indexes count from the slash at 0, so in "/tasks add x " the next token would start at 13.
    // The field is still "what" there, as it stays set until another argument begins.
    const parsed = await parse(line, true);
    expect(parsed).toMatchObject({state, incomplete, incompleteStart});
    expect(parsed.field?.name).toBe(field);
});
