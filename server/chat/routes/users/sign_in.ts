import {setCookie} from 'hono/cookie';
import {CSRF_COOKIE, SESSION_COOKIE, tokenOf} from '../../authenticate';
import type {Chat} from '../../chat';
import type {SessionRow} from '../../db';
import {invalidParam} from '../../errors';
import {type Ctx, done, type Routes, readRecord, text} from '../../http';
import {joinTeam, teamOfInvite} from '../../rules/teams';
import {createSession, endSession} from '../../rules/users/sessions';
import {checkPassword, findForLogin} from '../../rules/users/sign_in';
import {asSeenByOwner, createUser} from '../../rules/users/users';

/** Gives a browser the session: one cookie that only the server reads, and one that our pages read to prove a write. */
export function setSessionCookies(c: Ctx, session: SessionRow | undefined): void {
    const options = {path: '/', sameSite: 'Lax', maxAge: session ? 30 * 24 * 60 * 60 : 0} as const;
    setCookie(c, SESSION_COOKIE, session?.token ?? '', {...options, httpOnly: true});
    setCookie(c, CSRF_COOKIE, session?.csrf ?? '', options);
}

export const signIn: Routes = (api, chat: Chat) => {
    api.post('/users/login', async c => {
        const body = await readRecord(c);
        const user = checkPassword(chat, {
            user: findForLogin(chat, text(body, 'id') || text(body, 'login_id')),
            password: text(body, 'password'),
            mfaToken: text(body, 'token'),
            directoryOnly: text(body, 'ldap_only') === 'true',
        });
        const session = createSession(chat, user, text(body, 'device_id'));
        setSessionCookies(c, session);
        c.header('Token', session.token);
        return c.json(asSeenByOwner(user));
    });

    api.post('/users/logout', c => {
        endSession(chat, tokenOf(c));
        setSessionCookies(c, undefined);
        return done(c);
    });

    api.post('/users/mfa', async c => {
        const user = findForLogin(chat, text(await readRecord(c), 'login_id'));
        return c.json({mfa_required: Boolean(user?.mfaToken)});
    });

    /* The answer must not tell whether the address has an account. */
    api.post('/users/password/reset/send', async c => {
        text(await readRecord(c), 'email');
        return done(c);
    });

    api.post('/users', async c => {
        const body = await readRecord(c);
        const invite = c.req.query('iid');
        const team = invite && teamOfInvite(chat, invite);
        const password = text(body, 'password');
        if (password === '') {
            throw invalidParam('password');
        }
        const user = createUser(chat, {
            username: text(body, 'username'),
            password,
            email: text(body, 'email'),
            first_name: text(body, 'first_name'),
            last_name: text(body, 'last_name'),
            nickname: text(body, 'nickname'),
        });
        if (team) {
            joinTeam(chat, user, team);
        }
        return c.json(asSeenByOwner(user), 201);
    });
};
