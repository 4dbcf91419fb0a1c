/*
 * Decides which buttons the sign-in options show, with their labels, colors and order. It builds
 * the complete list of methods, marks each as offered or not from the server's configuration and
 * the build's flags, and then drops the rest. The server enables a method, while a build flag can
 * only hide it. The methods with a password come first and carry no `ssoType`, by which the caller
 * tells them from single sign-on.
 */
import type {ButtonColors} from '@/components/sign_in/sign_in_button';
import {BuildConfig} from '@/config';
import type {FormatText} from '@/i18n/use_text';
import type {ClientConfig} from '@/model/server';
import {isProviderOffered, type SsoType} from '@/model/users/sign_on_providers';

export interface SignInMethod {
    /** The single sign-on provider. Left out for sign-in with a password. */
    ssoType?: SsoType;
    /**
     * The text to display, already translated or taken from the server's configuration.
     */
    label: string;
    /**
     * The border and text colors can be undefined, as they have no fallback here.
     */
    colors: ButtonColors;
}

/**
 * The fallback for both password buttons and the fixed color of the Office 365 button.
 */
const BLUE = '#2389d7';

/** The ways to sign in that the server offers and the build does not hide, in the order in which they are shown. */
export function signInMethods(config: ClientConfig, text: FormatText, build = BuildConfig): SignInMethod[] {
    // The settings are strings, so a plain truth test would take 'false' for enabled.
    const isOn = (setting: string) => config[setting] === 'true';
    // The order of the entries is the order on screen. Email and username share one entry, so a
    // server with either or both of them gets a single button, while LDAP has its own. Labels and
    // colors fall back with `||` rather than `??`, so that an empty setting gets the default too.
    const methods: Array<SignInMethod & {isOffered: boolean}> = [
        {
            isOffered:
                !build.HideEmailLoginExperimental &&
                (isOn('EnableSignInWithEmail') || isOn('EnableSignInWithUsername')),
            label: text('signup.email'),
            colors: {
                background: config.EmailLoginButtonColor || BLUE,
                border: config.EmailLoginButtonBorderColor,
                text: config.EmailLoginButtonTextColor,
            },
        },
        {
            isOffered: !build.HideLDAPLoginExperimental && isOn('EnableLdap'),
            label: config.LdapLoginFieldName || text('login.ldapUsernameLower'),
            colors: {
                background: config.LDAPLoginButtonColor || BLUE,
                border: config.LDAPLoginButtonBorderColor,
                text: config.LDAPLoginButtonTextColor,
            },
        },
        {
            ssoType: 'GITLAB',
            isOffered: !build.HideGitLabLoginExperimental && isProviderOffered('GITLAB', config),
            label: 'Pellisign',
            colors: {background: '#548'},
        },
        {
            ssoType: 'GOOGLE',
            isOffered: isProviderOffered('GOOGLE', config),
            label: text('signup.google'),
            colors: {background: '#c23321'},
        },
        {
            ssoType: 'SAML',
            isOffered: !build.HideSAMLLoginExperimental && isProviderOffered('SAML', config),
            label: config.SamlLoginButtonText || 'SAML',
            colors: {
                background: config.SamlLoginButtonColor || '#34a28b',
                border: config.SamlLoginButtonBorderColor,
                text: config.SamlLoginButtonTextColor,
            },
        },
        {
            ssoType: 'OFFICE365',
            isOffered: !build.HideO365LoginExperimental && isProviderOffered('OFFICE365', config),
            label: text('signup.office365'),
            colors: {background: BLUE},
        },
        {
            ssoType: 'OPENID',
            isOffered: isProviderOffered('OPENID', config),
            label: config.OpenIdButtonText || 'OpenID',
            colors: {background: config.OpenIdButtonColor || '#145DBF'},
        },
    ];
    // Filtering keeps the order. The objects still carry `isOffered` at run time, but the return
    // type hides it from callers.
    return methods.filter(({isOffered}) => isOffered);
}
