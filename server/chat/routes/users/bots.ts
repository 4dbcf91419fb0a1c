import {notFound} from '../../errors';
import {hasQueryFlag, paginate, type Routes} from '../../http';

/** Returns a page of the bots, or a single one. Clients can't change them. */
export const bots: Routes = (api, {db}) => {
    api.get('/bots', c => {
        const wanted = [...db.bots.values()].filter(bot => hasQueryFlag(c, 'include_deleted') || !bot.delete_at);
        return c.json(paginate(c, wanted));
    });

    api.get('/bots/:bot_id', c => {
        const bot = db.bots.get(c.req.param('bot_id'));
        if (!bot) {
            throw notFound('bot');
        }
        return c.json(bot);
    });
};
