import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError} from '../../errors';
import {findUser} from './users';

/** Apps know these ids and have words of their own for them. An account of the directory is refused in its name. */
const REFUSALS = {
    unknown: {
        local: 'store.sql_user.get_for_login.app_error',
        directory: 'ent.ldap.do_login.user_not_registered.app_error',
        message: 'No account matches these credentials.',
    },
    password: {
        local: 'api.user.check_user_password.invalid.app_error',
        directory: 'ent.ldap.do_login.invalid_password.app_error',
        message: 'The password is not correct.',
    },
    mfa: {
        local: 'mfa.validate_token.authenticate.app_error',
        directory: 'ent.mfa.validate_token.authenticate.app_error',
        message: 'Invalid multi-factor token.',
    },
    inactive: {
        local: 'api.user.login.inactive.app_error',
        directory: 'api.user.login.inactive.app_error',
        message: 'This account has been deactivated. Please contact your administrator.',
    },
} as const;

interface Attempt {
    user: UserRow | undefined;
    password: string;
    mfaToken: string;
    directoryOnly: boolean;
}

/** The account that an id, a username or an e-mail address names. */
export const findForLogin = (chat: Chat, id: string): UserRow | undefined =>
    chat.db.users.get(id) ?? findUser(chat, 'username', id) ?? findUser(chat, 'email', id);

/** Bots and accounts of single sign-on providers have no password to sign in with. */
const hasPassword = ({is_bot, auth_service}: UserRow) => !is_bot && (auth_service === '' || auth_service === 'ldap');

export function checkPassword(chat: Chat, {user, password, mfaToken, directoryOnly}: Attempt): UserRow {
    const isDirectory = user?.auth_service === 'ldap';
    const refuse = (reason: keyof typeof REFUSALS) =>
        new ApiError(
            401,
            REFUSALS[reason][isDirectory || directoryOnly ? 'directory' : 'local'],
            REFUSALS[reason].message,
        );

    const isOffered = isDirectory ? chat.db.config.EnableLdap === 'true' : !directoryOnly;
    if (!user || !hasPassword(user) || !isOffered) {
        throw refuse('unknown');
    }
    if (user.password !== password) {
        throw refuse('password');
    }
    if (user.delete_at) {
        throw refuse('inactive');
    }
    if (user.mfaToken && user.mfaToken !== mfaToken) {
        throw refuse('mfa');
    }
    return user;
}
