/*
 * Checks that `$&` and `{email}` in a username are encoded, not taken for a replacement pattern or
 * a placeholder.
 */
import {expect, it} from 'vitest';
import {fillInUser} from './fill_in_user';

it('encodes the values of the user', () => {
    const user = {email: 'a&b=c?d@example.org', username: '$&/../{email}'};
    expect(fillInUser('https://example.org/{username}?mail={email}', user)).toBe(
        'https://example.org/%24%26%2F..%2F%7Bemail%7D?mail=a%26b%3Dc%3Fd@example.org',
    );
});
