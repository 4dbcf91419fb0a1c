/*
 * Checks the names derived from image URLs.
 */
import {expect, it} from 'vitest';
import {createExternalImage} from './external_images';

// The query is cut off before the last "/" is sought. "100%.gif" can't be decoded, so it stays as
// it is.
it.each([
    ['https://a.org/plans/first%20floor.jpg?size=2/3#top', 'first floor.jpg', 'jpg'],
    ['https://a.org/plan', 'plan.png', '.png'],
    ['https://a.org/100%.gif', '100%.gif', 'gif'],
])('names the image at %s', (uri, name, extension) => {
    expect(createExternalImage(uri, {id: 'uid1'})).toMatchObject({id: 'uid1', uri, name, extension});
});
