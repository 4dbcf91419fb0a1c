import {expect, it} from 'vitest';
import {pictureSource} from './picture_source';

const serverUrl = '/api/v4/users/u/image';

it.each([
    ['the server’s', {serverUrl}, serverUrl],
    ['none of an unknown user', {}, undefined],
    ['the saved one that is still being sent', {serverUrl, profileImageUri: 'blob:saved'}, 'blob:saved'],
    ['the picked one', {serverUrl, profileImageUri: 'blob:saved', edit: true, imageUri: 'blob:new'}, 'blob:new'],
    ['no picked one outside the editor', {serverUrl, imageUri: 'blob:new'}, serverUrl],
    ['none after its removal', {serverUrl, profileImageUri: 'blob:saved', profileImageRemove: true}, undefined],
])('shows %s', (_name, inputs, source) => {
    expect(pictureSource(inputs)).toBe(source);
});
