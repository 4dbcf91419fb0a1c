/*
 * Checks the helpers for files: local paths, sizes, types, and the data and header text for
 * uploads.
 */
import {expect, it} from 'vitest';
import {getFormattedFileSize, getLocalFilePathFromFile, isImage, isVideo} from './files';
import {buildFileUploadData, encodeHeaderURIStringToUTF8} from './uploads';

// 96354 is the hash of the id "abc". In the name with "../", the separators are removed first, and
// the runs of dots that this leaves then shrink to one.
it.each([
    [{id: 'abc', name: 'report.final.pdf', extension: 'pdf'}, '/c/report.final-96354.pdf'],
    [{id: 'abc', name: 'photo', extension: 'jpg'}, '/c/photo-96354.jpg'],
    [{id: 'abc', name: 'photo', mime_type: 'image/jpeg; q=1'}, '/c/photo-96354.jpg'],
    [{id: 'abc', name: 'a.b.txt'}, '/c/a.b-96354.txt'],
    [{id: 'abc', name: 'Makefile'}, '/c/Makefile-96354'],
    [{id: 'abc', extension: 'png'}, '/c/abc.png'],
    [{id: 'abc'}, undefined],
    [{id: 'abc', name: '../../Documents/./..\\x.txt', extension: 'txt/../../y'}, '/c/.Documents.x-96354.txt'],
    [{id: 'abc', name: 'a "b"\n.txt', extension: 'txt'}, '/c/a "b"-96354.txt'],
])('builds a local path inside the folder for %j', (file, path) => {
    expect(getLocalFilePathFromFile('/c', file)).toBe(path);
});

// A unit applies only above its own size, so 1024 stays in bytes. 1572864 is 1.5 MB, rounded down.
it.each([
    [0, '0 B'],
    [1024, '1024 B'],
    [1025, '1 KB'],
    [1572864, '1 MB'],
    [1099511627777, '1 TB'],
])('formats %i bytes as %s', (size, text) => {
    expect(getFormattedFileSize({size})).toBe(text);
});

it('recognises images and videos that can be shown', () => {
    // A MIME type from the server isn't enough without a preview, whereas the field `type` is.
    expect(isImage({mime_type: 'image/png'})).toBe(false);
    expect(isImage({mime_type: 'image/png', has_preview_image: true})).toBe(true);
    expect(isImage({type: 'image/png'})).toBe(true);
    expect(isVideo({name: 'Clip.MP4'})).toBe(true);
    expect(isVideo({name: 'IMG_0001.MOV'})).toBe(true);
    // A given MIME type takes precedence over the extension.
    expect(isVideo({name: 'clip.mp4', mime_type: 'text/plain'})).toBe(false);
});

it('determines the name and type for an upload', () => {
    expect(buildFileUploadData({uri: 'u', fileName: 'heic_0001.HEIC'})).toEqual({
        uri: 'u',
        name: 'heic_0001.jpg',
        type: 'image/jpeg',
        extension: 'JPG',
    });
    expect(buildFileUploadData({uri: 'u', name: 'Notes.TXT'})).toMatchObject({type: 'text/plain', extension: 'TXT'});
});

it('encodes a file name for a multipart header', () => {
    // The result closes one quoted value and opens another, so it fits only between the quotes of
    // a header's file name.
    expect(encodeHeaderURIStringToUTF8('"é.txt')).toBe(`%22%C3%A9.txt"; filename*="utf-8''%22%C3%A9.txt`);
});
