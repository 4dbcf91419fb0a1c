import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {addFile, type NewFile} from '../chat/rules/files';

interface Page {
    site_name?: string;
    title: string;
    description?: string;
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

/** Short links, and where they lead. */
const REDIRECTS = {'https://go.example.org/tulips': 'tulips.jpg'};

const PICTURE = /picture:([\w-]+\.\w+)/g;

/** Turns every "picture:NAME" of a text or a card into the address under which the server gives that picture away. */
export function withPictures<T>(addresses: ReadonlyMap<string, string>, content: T): T {
    const addressOf = (_: string, name: string) => {
        const address = addresses.get(name);
        if (!address) {
            throw new Error(`There is no picture "${name}".`);
        }
        return address;
    };
    return JSON.parse(JSON.stringify(content).replace(PICTURE, addressOf));
}

/** Gives the pictures addresses that are open to everyone, as if they lay on some page, so that the sample needs none. */
function sharePictures(chat: Chat, owner: UserRow, files: Iterable<NewFile>): Map<string, string> {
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
        }
    }
    return addresses;
}

/** Tells the server what lies behind the links, and gives the addresses of the pictures by their names. */
export function knowLinks(chat: Chat, owner: UserRow, files: Iterable<NewFile>): ReadonlyMap<string, string> {
    const {db} = chat;
    const addresses = sharePictures(chat, owner, files);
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
