/*
 * Registers small routes that mostly answer straight from db. Much unknown input gets a neutral
 * answer and not an error: an unlisted URL redirects to itself, and unlisted role names are left
 * out. The terms of service differ, as asking for them when there are none gives a not-found
 * error.
 */
import {createLimitedLog} from '../../log';
import {notFound} from '../errors';
import {paginate, type Routes, readRecord, readTexts, sendOk, textField, userIdFromPath} from '../http';
import {answerTerms} from '../rules/terms';

/** The ping and the configuration, which clients need before the sign-in. */
export const publicSystem: Routes = (api, chat) => {
    api.get('/system/ping', sendOk);
    api.get('/config/client', c => c.json(chat.db.config));
};

/** Everything without routes of its own, such as client logs, roles, link previews and the terms of service. */
export const system: Routes = (api, chat) => {
    const {db} = chat;
    // Created once for all requests, so that its limit spans them. A log created inside the
    // handler would start afresh with each request.
    const logClientError = createLimitedLog();

    api.post('/logs', async c => {
        const body = await readRecord(c);
        logClientError(`[client ${textField(body, 'level')}] ${textField(body, 'message')}`);
        return sendOk(c);
    });

    api.get('/system/timezones', c => c.json(Intl.supportedValuesOf('timeZone')));

    api.get('/redirect_location', c => {
        const url = c.req.query('url') ?? '';
        // The URL is not fetched: the redirect comes from the stored table, or the same URL is
        // sent back.
        return c.json({location: db.redirects.get(url) ?? url});
    });

    api.post('/opengraph', async c => {
        const url = textField(await readRecord(c), 'url');
        // A page without stored data gets an empty type beside its URL, so the client still
        // receives a regular answer.
        return c.json(db.pages.get(url) ?? {type: '', url});
    });

    api.post('/roles/names', async c => {
        // The Set sends a role once even if its name was asked for repeatedly.
        const names = new Set(await readTexts(c));
        return c.json([...names].flatMap(name => db.roles.get(name) ?? []));
    });

    api.get('/data_retention/policy', c => c.json(db.retention.global));

    api.get('/users/:user_id/data_retention/team_policies', c => {
        // A policy belongs to the user through membership of its team. total_count is taken before
        // paging, so it covers all pages.
        const own = db.retention.teams.filter(({team_id}) => db.teamMembers.get(team_id)?.has(userIdFromPath(c)));
        return c.json({policies: paginate(c, own), total_count: own.length});
    });

    api.get('/users/:user_id/data_retention/channel_policies', c => {
        const own = db.retention.channels.filter(({channel_id}) =>
            db.channelMembers.get(channel_id)?.has(userIdFromPath(c)),
        );
        return c.json({policies: paginate(c, own), total_count: own.length});
    });

    api.get('/terms_of_service', c => {
        if (!db.terms) {
            throw notFound('terms_of_service');
        }
        return c.json(db.terms);
    });

    api.post('/users/me/terms_of_service', async c => {
        const body = await readRecord(c);
        // Anything other than exactly true, including a missing field, is passed on as not
        // accepted.
        answerTerms(chat, c.get('user'), textField(body, 'termsOfServiceId'), body.accepted === true);
        return sendOk(c);
    });
};
