/*
 * Checks that errors which differ only in the file's name merge into one line.
 */
import {expect, it} from 'vitest';
import {summarizeUploadErrors} from './upload_errors';

it('shows one error for each cause', () => {
    const fail = (name: string, error?: string) => ({clientId: name, name, error});
    const files = [
        // Converted for the upload.
        fail('a.heic', 'a.jpg could not be sent.'),
        fail('film.mp4', 'film.mp4 is too large.'),
        fail('b.png', 'b.png could not be sent.'),
        fail('c.jpg'),
        fail('d.jpg', 'd.jpg could not be sent.'),
    ];
    // Errors of a, b and d match once their names are removed, hence "+2"; c.jpg has no error and
    // isn't counted.
    expect(summarizeUploadErrors(files)).toEqual(['a.jpg +2 could not be sent.', 'film.mp4 is too large.']);
});
