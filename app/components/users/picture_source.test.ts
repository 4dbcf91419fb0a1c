/*
 * Runs `getProfilePictureSource` on a table of inputs and compares the address it returns, which
 * fixes the precedence of picked, saved and server pictures and of a removal.
 */
import {expect, it} from 'vitest';
import {getProfilePictureSource} from './picture_source';

const serverUrl = '/api/v4/users/u/image';

// In the editor row all three addresses compete, and the picked one has to win.
it.each([
    ['the picture of the server', {serverUrl}, serverUrl],
    ['no picture for an unknown user', {}, undefined],
    ['a saved picture during its upload', {serverUrl, profileImageUri: 'blob:saved'}, 'blob:saved'],
    [
        'the picked picture in the editor',
        {serverUrl, profileImageUri: 'blob:saved', edit: true, imageUri: 'blob:new'},
        'blob:new',
    ],
    ['the picture of the server outside the editor', {serverUrl, imageUri: 'blob:new'}, serverUrl],
    ['no picture after its removal', {serverUrl, profileImageUri: 'blob:saved', profileImageRemove: true}, undefined],
])('shows %s', (_name, inputs, source) => {
    expect(getProfilePictureSource(inputs)).toBe(source);
});
