import {joinList} from '@/i18n/join_list';
import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import type {ClientConfig} from '@/model/server';

/** Names the kinds of login id that the server accepts: "Email, Username or AD/LDAP Username". */
export function createLoginPlaceholder(config: ClientConfig, text: FormatText, locale: string): string {
    const kinds = [
        config.EnableSignInWithEmail === 'true' && text('login.email'),
        config.EnableSignInWithUsername === 'true' && text('login.username'),
        config.EnableLdap === 'true' && (config.LdapLoginFieldName || text('login.ldapUsername')),
    ].filter(kind => kind !== false);
    const last = kinds.pop() || '';
    const label = kinds.length ? `${joinList(kinds, locale)} ${text('login.or')} ${last}` : last;
    // In most languages, only the first word has a capital.
    return label.charAt(0).toLocaleUpperCase(locale) + label.slice(1);
}

/** The error message for an empty login id. */
export function missingLoginIdMessage(config: ClientConfig): MessageId {
    const email = config.EnableSignInWithEmail === 'true' ? 'Email' : '';
    const username = config.EnableSignInWithUsername === 'true' ? 'Username' : '';
    const ldap = config.EnableLdap === 'true' ? 'LdapUsername' : '';
    const id = `login.no${email}${username}${ldap}` as const;
    return id === 'login.no' ? 'login.noEmailUsername' : id;
}
