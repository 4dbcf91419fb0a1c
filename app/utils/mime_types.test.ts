/*
 * Expects a lower-case extension from an inline header, and null for an attachment, an unknown
 * extension or no header.
 */
import {expect, it} from 'vitest';
import {getExtensionFromContentDisposition} from './mime_types';

it.each([
    ['inline;filename="a.b.PNG"; filename*=UTF-8', 'png'],
    ['inline;filename="photo.xyzzy";', null],
    ['attachment;filename="photo.png";', null],
    [null, null],
])('the extension in %j is %j', (header, extension) => {
    expect(getExtensionFromContentDisposition(header)).toBe(extension);
});
