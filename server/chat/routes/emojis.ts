/*
 * Manages custom emojis and serves their pictures. A guard in front of the routes turns requests
 * away while the feature is disabled. The rows in the database hold the picture's content next to
 * the details, so JSON answers pass through withoutStored, and the picture itself has a route of
 * its own. Lookups by id or by name end in the same not-found error.
 */
import type {Chat} from '../chat';
import {type EmojiRow, withoutStored} from '../db';
import {ApiError, notFound} from '../errors';
import {
    type Ctx,
    getPicture,
    paginate,
    type Routes,
    readForm,
    readRecord,
    sendOk,
    sendStored,
    textField,
} from '../http';
import {addEmoji, deleteEmoji, findEmoji} from '../rules/emojis';
import {assertPermission} from '../rules/permissions';

/**
 * Limits autocompletion alone. The search route returns all of its hits.
 */
const MAX_SUGGESTIONS = 100;

/**
 * Turns a failed lookup into the error for the client, so that callers get a row and needn't
 * handle undefined.
 */
function assertFound(emoji: EmojiRow | undefined): EmojiRow {
    if (!emoji) {
        throw notFound('emoji');
    }
    return emoji;
}

const emojiFromPath = ({db}: Chat, c: Ctx): EmojiRow => assertFound(db.emojis.get(c.req.param('emoji_id') ?? ''));

/** The custom emojis. Answers with an error if the configuration disables them. */
export const emojis: Routes = (api, chat) => {
    const {db} = chat;
    // Sorts a copy, so the map keeps its order of insertion, which the list route uses when no
    // sorting by name is asked for.
    const getSortedEmojis = () => [...db.emojis.values()].sort((a, b) => a.name.localeCompare(b.name));

    // Has to be registered before the routes below, since handlers run in the order of
    // registration. Configuration values are texts, hence the comparison with "true".
    api.use('/emoji/*', async (_c, next) => {
        if (db.config.EnableCustomEmoji !== 'true') {
            throw new ApiError(501, 'api.emoji.disabled.app_error', 'Custom emoji have been disabled.');
        }
        await next();
    });

    api.get('/emoji', c => {
        const all = c.req.query('sort') === 'name' ? getSortedEmojis() : [...db.emojis.values()];
        return c.json(paginate(c, all).map(withoutStored));
    });

    api.post('/emoji', async c => {
        // Checked before the form is read, so a user without the permission doesn't have the
        // picture processed.
        assertPermission(chat, c.get('user'), 'create_emojis');
        const form = await readForm(c, chat);
        const picture = await getPicture(form);
        // The details arrive as JSON text inside one part of the form. If that text is "null", the
        // fallback below supplies an empty object to read the name from.
        const emoji = JSON.parse(String(form.find(({name}) => name === 'emoji')?.content));
        return c.json(withoutStored(addEmoji(chat, c.get('user'), textField(emoji ?? {}, 'name'), picture)), 201);
    });

    api.post('/emoji/search', async c => {
        const body = await readRecord(c);
        const term = textField(body, 'term').toLowerCase();
        // With the term "cat", prefix_only finds "cat_face" but not "bobcat"; without it, both are
        // hits.
        const hits = getSortedEmojis().filter(({name}) =>
            body.prefix_only === true ? name.startsWith(term) : name.includes(term),
        );
        return c.json(hits.map(withoutStored));
    });

    api.get('/emoji/autocomplete', c => {
        const term = (c.req.query('name') ?? '').toLowerCase();
        const hits = getSortedEmojis().filter(({name}) => name.startsWith(term));
        return c.json(hits.slice(0, MAX_SUGGESTIONS).map(withoutStored));
    });

    api.get('/emoji/name/:name', c => c.json(withoutStored(assertFound(findEmoji(chat, c.req.param('name'))))));
    // Stands after the autocomplete route, whose path would otherwise match here with
    // "autocomplete" as the id.
    api.get('/emoji/:emoji_id', c => c.json(withoutStored(emojiFromPath(chat, c))));

    api.get('/emoji/:emoji_id/image', c => {
        const {stored, create_at = 0} = emojiFromPath(chat, c);
        return sendStored(c, stored, create_at);
    });

    api.delete('/emoji/:emoji_id', c => {
        const emoji = emojiFromPath(chat, c);
        // Creators need a different permission for their own emojis than for those of others.
        assertPermission(
            chat,
            c.get('user'),
            emoji.creator_id === c.get('user').id ? 'delete_emojis' : 'delete_others_emojis',
        );
        deleteEmoji(chat, emoji);
        return sendOk(c);
    });
};
