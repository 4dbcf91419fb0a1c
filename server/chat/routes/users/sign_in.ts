import {setCookie} from 'hono/cookie';
import {CSRF_COOKIE, getSessionToken, SESSION_COOKIE} from '../../authenticate';
import type {Chat} from '../../chat';
import type {SessionRow} from '../../db';
import {invalidParam} from '../../errors';
import {type Ctx, type Routes, readRecord, sendOk, textField} from '../../http';
import {getTeamByInvite, joinTeam} from '../../rules/teams';
import {createSession, endSession} from '../../rules/users/sessions';
import {checkPassword, findUserForLogin} from '../../rules/users/sign_in';
import {createUser, toOwnRecord} from '../../rules/users/users';

/**
 * Sets the cookies of a session, or deletes them. Scripts can read the CSRF token, but not the session's token. After a
 * login over https, browsers send the cookies only over https.
 */
export function setSessionCookies(c: Ctx, session: SessionRow | undefined): void {
    const secure = c.req.url.startsWith('https:');
    const options = {path: '/', sameSite: 'Lax', secure, maxAge: session ? 30 * 24 * 60 * 60 : 0} as const;
    setCookie(c, SESSION_COOKIE, session?.token ?? '', {...options, httpOnly: true});
    setCookie(c, CSRF_COOKIE, session?.csrf ?? '', options);
}

/** Signing in and out, and creating an account. Requests for a new password are accepted, but no mail is sent. */
export const signIn: Routes = (api, chat: Chat) => {
    api.post('/users/login', async c => {
        const body = await readRecord(c);
        const user = checkPassword(chat, {
            user: findUserForLogin(chat, textField(body, 'id') || textField(body, 'login_id')),
            password: textField(body, 'password'),
            mfaToken: textField(body, 'token'),
            directoryOnly: textField(body, 'ldap_only') === 'true',
        });
        const session = createSession(chat, user, textField(body, 'device_id'));
        setSessionCookies(c, session);
        c.header('Token', session.token);
        return c.json(toOwnRecord(user));
    });

    api.post('/users/logout', c => {
        endSession(chat, getSessionToken(c));
        setSessionCookies(c, undefined);
        return sendOk(c);
    });

    api.post('/users/mfa', async c => {
        const user = findUserForLogin(chat, textField(await readRecord(c), 'login_id'));
        return c.json({mfa_required: Boolean(user?.mfaToken)});
    });

    // The answer is the same for every address, so that nobody can find out who has an account.
    api.post('/users/password/reset/send', async c => {
        textField(await readRecord(c), 'email');
        return sendOk(c);
    });

    api.post('/users', async c => {
        const body = await readRecord(c);
        const invite = c.req.query('iid');
        const team = invite && getTeamByInvite(chat, invite);
        const password = textField(body, 'password');
        if (password === '') {
            throw invalidParam('password');
        }
        const user = createUser(chat, {
            username: textField(body, 'username'),
            password,
            email: textField(body, 'email'),
            first_name: textField(body, 'first_name'),
            last_name: textField(body, 'last_name'),
            nickname: textField(body, 'nickname'),
        });
        if (team) {
            joinTeam(chat, user, team);
        }
        return c.json(toOwnRecord(user), 201);
    });
};
