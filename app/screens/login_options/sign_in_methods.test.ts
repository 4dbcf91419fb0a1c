/*
 * Checks which ways to sign in are listed for a server configuration and a build, and which
 * configurations count as offering single sign-on. The labels stand for the methods, so the tests
 * cover the order and the texts at once.
 */
import {expect, test} from 'vitest';
import {BuildConfig} from '@/config';
import {type MessageId, sourceCatalog} from '@/i18n/messages';
import {offersSingleSignOn} from '@/model/users/sign_on_providers';
import {signInMethods} from './sign_in_methods';

const text = (id: MessageId) => sourceCatalog[id];

/**
 * Enables every method. The version matters too, as OpenID is not offered below 5.33.0.
 */
const everything = {
    Version: '5.33.0',
    EnableSignInWithEmail: 'true',
    EnableLdap: 'true',
    EnableSaml: 'true',
    SamlLoginButtonText: 'Company account',
    EnableSignUpWithGitLab: 'true',
    EnableSignUpWithGoogle: 'true',
    EnableSignUpWithOffice365: 'true',
    EnableSignUpWithOpenId: 'true',
};

/**
 * The overrides are laid over the real build configuration, so flags that a test leaves out keep
 * the build's values.
 */
const shown = (config: Record<string, string>, build = {}) =>
    signInMethods(config, text, {...BuildConfig, ...build}).map(({label}) => label);

test('lists the methods in order, without those that the build hides', () => {
    // Email is missing here because the build hides it by default. The next check turns that flag
    // off and expects it in first place.
    const others = ['AD/LDAP username', 'Pellisign', 'Google Apps', 'Company account', 'Office 365', 'OpenID'];
    expect(shown(everything)).toEqual(others);
    expect(shown(everything, {HideEmailLoginExperimental: false})).toEqual(['Email and Password', ...others]);
    const hidden = {
        HideLDAPLoginExperimental: true,
        HideGitLabLoginExperimental: true,
        HideSAMLLoginExperimental: true,
        HideO365LoginExperimental: true,
    };
    // Google and OpenID have no flag to hide them, so they remain.
    expect(shown(everything, hidden)).toEqual(['Google Apps', 'OpenID']);
});

// Sign-in with a password does not count as single sign-on.
test.each([
    [{EnableSignInWithEmail: 'true', EnableLdap: 'true'}, false],
    [{EnableSignUpWithGitLab: 'true'}, true],
    [{EnableSignUpWithOpenId: 'true', Version: '5.32.9'}, false],
    [{EnableSignUpWithOpenId: 'true', Version: '5.33.0'}, true],
])('%o offers single sign-on: %s', (config, expected) => {
    expect(offersSingleSignOn(config)).toBe(expected);
});
