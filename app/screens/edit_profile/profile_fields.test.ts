/*
 * Checks which profile fields are read-only, and whether the picture is, for several login
 * providers and server settings.
 */
import {expect, test} from 'vitest';
import {isFieldLocked, isPictureLocked, PROFILE_FIELDS} from './profile_fields';

// The third column must follow the order of PROFILE_FIELDS, as the filter keeps it. For ldap, the
// Saml setting has no effect, so position stays out.
test.each([
    ['', {}, 'email', false],
    ['google', {}, 'first_name last_name username email', false],
    ['openid', {}, 'username email', false],
    ['ldap', {LdapNicknameAttributeSet: 'true', SamlPositionAttributeSet: 'true'}, 'username email nickname', false],
    ['saml', {SamlFirstNameAttributeSet: 'true', LdapPictureAttributeSet: 'true'}, 'first_name username email', true],
    ['gitlab', {LdapPictureAttributeSet: 'true'}, 'first_name last_name username email', false],
])('the provider "%s" with %j locks: %s', (provider, config, locked, hasLockedPicture) => {
    expect(PROFILE_FIELDS.filter(field => isFieldLocked(field, provider, config)).join(' ')).toBe(locked);
    expect(isPictureLocked(provider, config)).toBe(hasLockedPicture);
});
