import {describeFailure} from '@/components/sign_in/failure';
import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {serverErrorId} from '@/model/server_error';

/** The errors with which the server asks for a multi-factor token. */
export const mfaExpectedErrors = [
    'mfa.validate_token.authenticate.app_error',
    'ent.mfa.validate_token.authenticate.app_error',
];

const messages: Record<string, MessageId> = {
    'store.sql_user.get_for_login.app_error': 'login.userNotFound',
    'ent.ldap.do_login.user_not_registered.app_error': 'login.userNotFound',
    'api.user.check_user_password.invalid.app_error': 'login.invalidPassword',
    'ent.ldap.do_login.invalid_password.app_error': 'login.invalidPassword',
};

/** Describes a failed login to the user. An unknown login id and a wrong password have messages of their own. */
export function getServerErrorForLogin(error: unknown, text: FormatText) {
    const message = messages[serverErrorId(error)];
    return message ? text(message) : describeFailure(error, text);
}
