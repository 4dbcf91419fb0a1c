/*
 * Offers a login form for each sign-on provider and hands the resulting session to the app or the
 * browser. A GET shows the form, which carries redirect_to along in a hidden field. The POST
 * checks that address, then the user, then creates the session, sets its cookies and redirects.
 * With a target, the tokens travel in its query; without one, the browser lands on the completion
 * page.
 */
import {html} from 'hono/html';
import {CSRF_COOKIE, SESSION_COOKIE} from '../../authenticate';
import {ApiError, notFound} from '../../errors';
import {type Ctx, limitBody, type Routes} from '../../http';
import {createSession} from '../../rules/users/sessions';
import {findUserForLogin} from '../../rules/users/sign_in';
import {setSessionCookies} from './sign_in';

interface Provider {
    title: string;
    /** The setting that switches the provider on. */
    setting: string;
    loginPath: string;
    completionPath: string;
}

/**
 * For 'gitlab' this gives /oauth/gitlab/mobile_login and /signup/gitlab/complete.
 */
const oauth = (service: string, title: string, setting: string): [string, Provider] => [
    service,
    {title, setting, loginPath: `/oauth/${service}/mobile_login`, completionPath: `/signup/${service}/complete`},
];

/** The providers by the `auth_service` of their users. */
const PROVIDERS = Object.fromEntries([
    oauth('gitlab', 'Pellisign', 'EnableSignUpWithGitLab'),
    oauth('google', 'Google', 'EnableSignUpWithGoogle'),
    oauth('office365', 'Office 365', 'EnableSignUpWithOffice365'),
    oauth('openid', 'OpenID', 'EnableSignUpWithOpenId'),
    ['saml', {title: 'SAML', setting: 'EnableSaml', loginPath: '/login/sso/saml', completionPath: '/login/sso/saml'}],
]);

/**
 * With the colon, as URL.protocol includes it.
 */
const APP_SCHEMES = ['hvauth:', 'hvauthbeta:'];

/**
 * The html tag escapes the plain strings put into it, but not a body that was itself made with
 * html. Passing the body as a string would show its markup as text.
 */
const page = (title: string, body: ReturnType<typeof html>) => html`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
body {font: 16px/1.5 "Open Sans", Roboto, sans-serif; max-width: 20rem; margin: 4rem auto; padding: 0 1rem; color: #3f4350}
input, button {font: inherit; display: block; width: 100%; box-sizing: border-box; margin: .25rem 0 1rem; padding: .6rem; border: 1px solid #bbc; border-radius: 4px}
button {background: #1c58d9; color: #fff; border: 0}
.error {color: #d24b4e}
</style>
<h1>${title}</h1>
${body}
</html>`;

const signInForm = ({title, loginPath, completionPath}: Provider, redirectTo: string, error = '') =>
    page(
        title,
        html`<form method="post" action="${loginPath}">
<p class="error" role="alert">${error}</p>
<input type="hidden" name="redirect_to" value="${redirectTo}">
<label>Username <input name="username" autocapitalize="none" autofocus required></label>
<label>Password <input name="password" type="password" required></label>
<button>Sign in</button>
<a href="${completionPath}?error=access_denied">Cancel</a>
</form>`,
    );

/** Returns the URL that gets the session's tokens. Throws unless it belongs to the mobile app or to this site. */
function parseRedirectTarget(c: Ctx, siteUrl: string | undefined, address: string): URL {
    // An address that can't be parsed adds no origin, so a missing or malformed SiteURL leaves
    // just the origin of the request.
    const sites = [c.req.url, siteUrl].flatMap(url => (url && URL.canParse(url) ? new URL(url).origin : []));
    // A relative address resolves against the request, so "/home" counts as this site.
    const target = URL.canParse(address, c.req.url) ? new URL(address, c.req.url) : undefined;
    if (!target || !(APP_SCHEMES.includes(target.protocol) || sites.includes(target.origin))) {
        throw new ApiError(400, 'api.oauth.redirect.app_error', 'This address may not receive the sign-on.');
    }
    return target;
}

/** Stands in for the providers of single sign-on: a login form, and a redirect to the app with the session's tokens. */
export const singleSignOn: Routes = (site, chat) => {
    const {db} = chat;

    for (const [service, provider] of Object.entries(PROVIDERS)) {
        const {title, setting, loginPath, completionPath} = provider;

        const start = (c: Ctx) => c.html(signInForm(provider, c.req.query('redirect_to') ?? ''));

        const complete = (c: Ctx) => {
            if (c.req.query('error')) {
                throw new ApiError(401, 'api.oauth.cancelled.app_error', `The sign-on with ${title} was cancelled.`);
            }
            return c.html(page('Signed in', html`<p>You can go back to the app now.</p>`));
        };

        // Registered before the handlers of this path, so that it runs first. It reads the setting
        // on each request, so a provider can be switched on or off while the server runs.
        site.use(loginPath, async (_, next) => {
            if (db.config[setting] !== 'true') {
                throw notFound('sign-on provider');
            }
            await next();
        });

        site.post(loginPath, async c => {
            await limitBody(c);
            const fields = await c.req.parseBody();
            const redirectTo = String(fields.redirect_to ?? '');
            // Checked before the session exists, so a refused address ends with 400 and creates
            // nothing. An empty address skips the check and stays falsy.
            const target = redirectTo && parseRedirectTarget(c, db.config.SiteURL, redirectTo);
            const user = findUserForLogin(chat, String(fields.username));
            // For an unknown user the first comparison is already true, which keeps the later ones
            // from reading a missing row. Each failure gets the same message.
            if (user?.auth_service !== service || user.password !== fields.password || user.delete_at) {
                return c.html(signInForm(provider, redirectTo, 'The username or the password is not correct.'), 401);
            }
            const session = createSession(chat, user);
            setSessionCookies(c, session);
            if (!target) {
                return c.redirect(completionPath);
            }
            // set keeps the other parameters of the target, so an address with ?link=… still has
            // it, followed by the tokens.
            target.searchParams.set(SESSION_COOKIE, session.token);
            target.searchParams.set(CSRF_COOKIE, session.csrf);
            return c.redirect(target.href);
        });

        // SAML uses one path for both pages, so the query decides: with an action it shows the
        // form, otherwise the completion page. The form's cancel link has no action and therefore
        // ends in the 401 of complete.
        if (loginPath === completionPath) {
            site.get(loginPath, c => (c.req.query('action') ? start(c) : complete(c)));
        } else {
            site.get(loginPath, start);
            site.get(completionPath, complete);
        }
    }
};
