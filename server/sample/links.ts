import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {addFile, type NewFile} from '../chat/rules/files';

interface Page {
    site_name?: string;
    title: string;
    description?: string;
    picture?: string;
}

/** The metadata of the pages that conversations link to. */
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
    'https://news.example.org/valley': {
        site_name: 'Valley News',
        title: 'The valley from above, on the first clear morning of the year, photographed by a drone that was out to count greenhouses and forgot the time',
        description: 'Growers in the valley share one map of their sensors. It began as a joke in a chat.',
        picture: 'valley-panorama.jpg',
    },
    'https://words.example.org/mulch': {title: 'Mulch', description: 'A layer of material on top of the soil.'},
    'https://www.youtube.com/watch?v=jNQXAC9IVRw&t=1m30s': {
        site_name: 'YouTube',
        title: 'Ninety seconds of tomatoes',
        picture: 'first-tomatoes.png',
    },
};

/** Shortened URLs, and the pictures that they lead to. */
const REDIRECTS = {'https://go.example.org/tulips': 'tulips.jpg'};

const PICTURE = /picture:((?:complete\/)?[\w-]+\.\w+)/g;

/** Replaces each "picture:NAME" in a text or attachment with the public URL of that picture. */
export function insertPictureUrls<T>(addresses: ReadonlyMap<string, string>, content: T): T {
    const getUrl = (_: string, name: string) => {
        const address = addresses.get(name);
        if (!address) {
            throw new Error(`There is no picture "${name}".`);
        }
        return address;
    };
    return JSON.parse(JSON.stringify(content).replace(PICTURE, getUrl));
}

/**
 * Creates public URLs for the pictures, so that posts can embed them without another server. Returns them by name. Those
 * with "complete/" before the name are never relative.
 */
function publishPictures(chat: Chat, owner: UserRow, files: Iterable<NewFile>, localUrl: string): Map<string, string> {
    const {db} = chat;
    const addresses = new Map<string, string>();
    const [channel] = db.channels.values();
    for (const file of files) {
        if (file.image && channel) {
            const {id} = addFile(chat, owner, channel, file);
            const key = chat.newId();
            const address = `${db.config.SiteURL}/api/v4/files/${id}/public?h=${key}`;
            const {miniPreview, ...size} = file.image;
            db.publicLinks.set(id, key);
            db.images.set(address, size);
            addresses.set(file.name, address);
            addresses.set(`complete/${file.name}`, new URL(address, localUrl).href);
        }
    }
    return addresses;
}

/**
 * Stores the metadata of the pages that the sample posts link to, and publishes the pictures among the files. Returns
 * the URLs of the pictures by name.
 */
export function storeLinks(
    chat: Chat,
    owner: UserRow,
    files: Iterable<NewFile>,
    localUrl = 'http://localhost:8065',
): ReadonlyMap<string, string> {
    const {db} = chat;
    const addresses = publishPictures(chat, owner, files, localUrl);
    for (const [url, {picture = '', ...page}] of Object.entries(PAGES)) {
        const address = addresses.get(picture);
        const images = address ? [{url: address, secure_url: address, ...db.images.get(address)}] : [];
        db.pages.set(url, {type: 'article', url, ...page, images});
    }
    for (const [url, picture] of Object.entries(REDIRECTS)) {
        const address = addresses.get(picture) ?? '';
        const size = db.images.get(address);
        db.redirects.set(url, address);
        if (size) {
            db.images.set(url, size);
        }
    }
    return addresses;
}
