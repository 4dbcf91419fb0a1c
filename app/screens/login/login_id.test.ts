/*
 * Checks that the placeholder of the login id field and the error for an empty one name the same
 * kinds of id, for all eight combinations of email, username and LDAP.
 */
import {expect, test} from 'vitest';
import {type MessageId, sourceCatalog} from '@/i18n/messages';
import {createLoginPlaceholder, missingLoginIdMessage} from './login_id';

/**
 * Returns the source text of a message without filling in values.
 */
const text = (id: MessageId) => sourceCatalog[id];

const email = {EnableSignInWithEmail: 'true'};
const username = {EnableSignInWithUsername: 'true'};
const ldap = {EnableLdap: 'true'};

// A setting of 'false' must count as off although the string is truthy. With nothing enabled, the
// placeholder is empty but the error still has a message.
test.each([
    [email, 'Email', 'login.noEmail'],
    [username, 'Username', 'login.noUsername'],
    [ldap, 'AD/LDAP Username', 'login.noLdapUsername'],
    [{...email, ...username, EnableLdap: 'false'}, 'Email or Username', 'login.noEmailUsername'],
    [{...email, ...ldap, LdapLoginFieldName: 'Staff number'}, 'Email or Staff number', 'login.noEmailLdapUsername'],
    [{...username, ...ldap}, 'Username or AD/LDAP Username', 'login.noUsernameLdapUsername'],
    [{...email, ...username, ...ldap}, 'Email, Username or AD/LDAP Username', 'login.noEmailUsernameLdapUsername'],
    [{}, '', 'login.noEmailUsername'],
])('%o asks for "%s"', (config, placeholder, message) => {
    expect(createLoginPlaceholder(config, text, 'en')).toBe(placeholder);
    expect(missingLoginIdMessage(config)).toBe(message);
});
