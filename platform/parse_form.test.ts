/*
 * Checks `parseForm` on bodies that `Response` serialises from a `FormData`, so the platform
 * itself writes the delimiters and escapes the names, and on blobs that hold no complete form.
 */
import {expect, test} from 'vitest';
import {parseForm} from './parse_form';

test('reads the texts and files of a form', async () => {
    const form = new FormData();
    form.append('text', 'two\r\nlines, ünd --dashes');
    form.append('files', new File(['%PDF'], 'a "large" ü.pdf', {type: 'application/pdf'}));
    form.append('files', new File([], 'empty'));
    form.append('last', '');

    const entries = await parseForm(await new Response(form).blob());
    const read = entries.map(async ({fileName, content}) => [fileName, content.type, await content.text()]);
    expect(await Promise.all(read)).toEqual([
        [undefined, '', 'two\r\nlines, ünd --dashes'],
        ['a "large" ü.pdf', 'application/pdf', '%PDF'],
        ['empty', 'application/octet-stream', ''],
        [undefined, '', ''],
    ]);
});

test('finds the end of a file at each position in a chunk', async () => {
    // From 1,048,576 down to 1,048,286 bytes: with the headers in front, the closing delimiter
    // shifts by 10 bytes each time near the chunk border at 2 ** 20.
    const lengths = Array.from({length: 30}, (_, index) => 2 ** 20 - 10 * index);
    for (const length of lengths) {
        const form = new FormData();
        form.append('files', new File(['x'.repeat(length)], 'large'));
        const entries = await parseForm(await new Response(form).blob());
        expect(entries.map(({content}) => content.size)).toEqual([length]);
    }
});

test('returns no entries for other content', async () => {
    expect(await parseForm(new Blob(['text=hello']))).toEqual([]);
    // Passes the check for leading dashes, but `--x` never follows a line break again, so no part
    // ends.
    expect(await parseForm(new Blob(['--x\r\nhello']))).toEqual([]);
});
