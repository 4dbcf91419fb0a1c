import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {addFile} from '../chat/rules/files';
import {makeFile} from './files';

interface Page {
    site_name: string;
    title: string;
    description: string;
    picture?: string;
}

/** What the links in the conversations lead to. */
const PAGES: Record<string, Page> = {
    'https://reading.example.org/quiet-interfaces': {
        site_name: 'Reading Room',
        title: 'Quiet interfaces',
        description: 'A good tool is silent until you need it. Seven habits of screens that respect their readers.',
        picture: 'offline-mode.png',
    },
    'https://larkfield.example.org/sprig-3': {
        site_name: 'Larkfield',
        title: 'Sprig 3: less guessing, more tomatoes',
        description: 'The small probe that tells you when your plants are thirsty, and keeps quiet when they are not.',
        picture: 'sprig-3.png',
    },
};

/** Pictures of the pages lie on the server itself, so that the sample needs no other. */
export function knowLinks(chat: Chat, owner: UserRow): void {
    const {db} = chat;
    const [channel] = db.channels.values();
    for (const [url, {picture, ...page}] of Object.entries(PAGES)) {
        const images = [];
        if (picture && channel) {
            const {
                id,
                width = 0,
                height = 0,
            } = addFile(chat, owner, channel, {
                name: picture,
                content: makeFile(picture),
            });
            const key = chat.newId();
            const address = `${db.config.SiteURL}/api/v4/files/${id}/public?h=${key}`;
            db.publicLinks.set(id, key);
            db.images.set(address, {width, height, format: 'png'});
            images.push({url: address, secure_url: address, width, height});
        }
        db.pages.set(url, {type: 'article', url, ...page, images});
    }
}
