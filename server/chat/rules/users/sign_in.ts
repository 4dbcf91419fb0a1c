import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError} from '../../errors';
import {findUser} from './users';

/** Clients recognise these ids and show texts of their own. Accounts of an LDAP directory have other ids. */
const LOGIN_ERRORS = {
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

interface LoginAttempt {
    user: UserRow | undefined;
    password: string;
    mfaToken: string;
    /** Accepts only users of the LDAP directory. */
    directoryOnly: boolean;
}

/** Finds a user by id, username or e-mail address. */
export const findUserForLogin = (chat: Chat, id: string): UserRow | undefined =>
    chat.db.users.get(id) ?? findUser(chat, 'username', id) ?? findUser(chat, 'email', id);

/** Bots and users of single sign-on have no password on this server. */
const hasPassword = ({is_bot, auth_service}: UserRow) => !is_bot && (auth_service === '' || auth_service === 'ldap');

/** Returns the user if the credentials are valid and the account is active, and throws otherwise. */
export function checkPassword(chat: Chat, {user, password, mfaToken, directoryOnly}: LoginAttempt): UserRow {
    const isDirectoryUser = user?.auth_service === 'ldap';
    const createLoginError = (reason: keyof typeof LOGIN_ERRORS) =>
        new ApiError(
            401,
            LOGIN_ERRORS[reason][isDirectoryUser || directoryOnly ? 'directory' : 'local'],
            LOGIN_ERRORS[reason].message,
        );

    const isAllowed = isDirectoryUser ? chat.db.config.EnableLdap === 'true' : !directoryOnly;
    if (!user || !hasPassword(user) || !isAllowed) {
        throw createLoginError('unknown');
    }
    if (user.password !== password) {
        throw createLoginError('password');
    }
    if (user.delete_at) {
        throw createLoginError('inactive');
    }
    if (user.mfaToken && user.mfaToken !== mfaToken) {
        throw createLoginError('mfa');
    }
    return user;
}
