import type {Chat} from '../chat';
import {type EmojiRow, withoutStored} from '../db';
import {ApiError, notFound} from '../errors';
import {type Ctx, done, paged, type Routes, readPicture, readRecord, sendStored, text} from '../http';
import {addEmoji, deleteEmoji, findEmoji} from '../rules/emojis';
import {demand} from '../rules/users/permissions';

const AUTOCOMPLETED = 100;

function found(emoji: EmojiRow | undefined): EmojiRow {
    if (!emoji) {
        throw notFound('emoji');
    }
    return emoji;
}

const emojiOf = ({db}: Chat, c: Ctx): EmojiRow => found(db.emojis.get(c.req.param('emoji_id') ?? ''));

export const emojis: Routes = (api, chat) => {
    const {db} = chat;
    const byName = () => [...db.emojis.values()].sort((a, b) => a.name.localeCompare(b.name));

    api.use('/emoji/*', async (_c, next) => {
        if (db.config.EnableCustomEmoji !== 'true') {
            throw new ApiError(501, 'api.emoji.disabled.app_error', 'Custom emoji have been disabled.');
        }
        await next();
    });

    api.get('/emoji', c => {
        const all = c.req.query('sort') === 'name' ? byName() : [...db.emojis.values()];
        return c.json(paged(c, all).map(withoutStored));
    });

    api.post('/emoji', async c => {
        demand(chat, c.get('user'), 'create_emojis');
        const picture = await readPicture(c, chat);
        const {emoji} = await c.req.parseBody();
        const name = text(JSON.parse(String(emoji)) ?? {}, 'name');
        return c.json(withoutStored(addEmoji(chat, c.get('user'), name, picture)), 201);
    });

    api.post('/emoji/search', async c => {
        const body = await readRecord(c);
        const term = text(body, 'term').toLowerCase();
        const hits = byName().filter(({name}) =>
            body.prefix_only === true ? name.startsWith(term) : name.includes(term),
        );
        return c.json(hits.map(withoutStored));
    });

    api.get('/emoji/autocomplete', c => {
        const term = (c.req.query('name') ?? '').toLowerCase();
        const hits = byName().filter(({name}) => name.startsWith(term));
        return c.json(hits.slice(0, AUTOCOMPLETED).map(withoutStored));
    });

    api.get('/emoji/name/:name', c => c.json(withoutStored(found(findEmoji(chat, c.req.param('name'))))));
    api.get('/emoji/:emoji_id', c => c.json(withoutStored(emojiOf(chat, c))));

    api.get('/emoji/:emoji_id/image', c => {
        const {stored, create_at = 0} = emojiOf(chat, c);
        return sendStored(c, stored, create_at);
    });

    api.delete('/emoji/:emoji_id', c => {
        const emoji = emojiOf(chat, c);
        demand(chat, c.get('user'), emoji.creator_id === c.get('user').id ? 'delete_emojis' : 'delete_others_emojis');
        deleteEmoji(chat, emoji);
        return done(c);
    });
};
