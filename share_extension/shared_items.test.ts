/*
 * Checks the name, extension and size that a shared file gets, and that reading shared items ends
 * at the first one that fails.
 */
import {expect, test} from 'vitest';
import {describeFile, getSharedItems} from './shared_items';

test.each([
    ['a name without an extension', '0/report', 'application/pdf', 'report.pdf', 'pdf'],
    ['two extensions', '0/archive.tar.gz', undefined, 'archive.tar.gz', 'gz'],
    ['a path of another system', '0/C:\\photos\\lake.png', 'image/png', 'lake.png', 'png'],
    ['an unknown type', '0/../no\u0000tes', 'x/y', 'notes', ''],
])('names a file with %s', (_, value, type, filename, extension) => {
    expect(describeFile({isString: false, value, type}, 17)).toMatchObject({filename, extension, size: '17 B'});
});

test('stops at a file that can’t be read', async () => {
    const items = [
        {isString: true, value: 'first'},
        {isString: false, value: '1/gone.png', type: 'image/png'},
        {isString: true, value: 'last'},
    ];
    // The formatter returns its key, so the error can be compared with the key itself. The loop
    // breaks at the file, so "last" never gets into the value.
    const {error, files, value} = await getSharedItems(items, id => id);
    expect([error, files, value]).toEqual(['mobile.extension.file_error', [], 'first']);
});
