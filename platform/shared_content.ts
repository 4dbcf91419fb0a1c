import {parseForm} from './parse_form';

/*
 * Content that other apps share into this one. The service worker stores each share, which is a form with texts and
 * files, and opens the share page with the share's id in the URL. The share stays stored until it is sent or discarded.
 */

export interface SharedItem {
    isString: boolean;
    /** The text, or the path of the file for `getSharedFile`. */
    value: string;
    type?: string;
}

/** The service worker uses the same names. */
const SHARE_PAGE = '/share.html';
const SHARES_CACHE = 'corvantis-shares';

/** The id of this page's share. Empty if the share could not be stored. */
const shareId = globalThis.location?.search.slice(1) ?? '';

const draftKey = (id: string) => `corvantis-share ${id}`;
const lockName = (id: string) => `share ${id}`;

const findForm = () => caches.match(`/${shareId}`, {cacheName: SHARES_CACHE});

/** Returns whether the browser lets the app use its storage. */
export const canReadShares = (): Promise<boolean> =>
    caches.has(SHARES_CACHE).then(
        () => true,
        () => false,
    );

/**
 * Waits until no other tab shows this page's share, and reserves it until the page is closed. Returns false if the
 * share was sent or discarded in the meantime.
 */
export async function claimShare(): Promise<boolean> {
    if (!shareId) {
        return true;
    }
    await new Promise<void>(resolve => {
        navigator.locks.request(lockName(shareId), () => {
            resolve();
            // Holds the lock until the page is closed.
            return new Promise(() => {});
        });
    });
    return findForm().then(
        form => form !== undefined,
        // Without access to the storage, the page opens and shows an error.
        () => true,
    );
}

const files = new Map<string, File>();

/** Returns a file that `readSharedItems` has found. Throws for other paths. The content is loaded when it is used. */
export function getSharedFile(path: string): File {
    const file = files.get(path);
    if (!file) {
        throw new Error(`There is no shared file "${path}".`);
    }
    return file;
}

/** Whether another text contains this one: many apps send the title or the link a second time within the text. */
const isRepeated = ({isString, value}: SharedItem, index: number, items: SharedItem[]) =>
    isString &&
    items.some(
        (other, at) =>
            other.isString && other.value.includes(value) && (at < index || other.value.length > value.length),
    );

/** Reads the texts and files of the share that this page shows. Throws if the share could not be stored. */
export async function readSharedItems(): Promise<SharedItem[]> {
    const form = await findForm();
    if (!form) {
        throw new Error('The device has not stored the share.');
    }
    const entries = await parseForm(await form.blob());
    // Forms also send empty fields.
    const filled = entries.filter(({fileName, content}) => fileName || content.size);
    const items = await Promise.all(
        filled.map(async ({fileName, content}, index) => {
            if (fileName === undefined) {
                return {isString: true, value: await content.text()};
            }
            const path = `${index}/${fileName}`;
            files.set(path, new File([content], fileName, {type: content.type}));
            return {isString: false, value: path, type: content.type || undefined};
        }),
    );
    return items.filter((item, index) => !isRepeated(item, index, items));
}

/** The state of the share page, if the storage is full. */
let unstoredDraft: object | undefined;

const readStoredDraft = (id: string) => JSON.parse(localStorage.getItem(draftKey(id)) ?? '{}');

interface Owned {
    /** The signed-in user who has opened the share first. Empty if nobody was signed in then. */
    ownerId?: string;
}

const isOwnedBy = (userId: string, {ownerId = userId}: Owned): boolean => ownerId === userId;

/**
 * Keeps the state of the share page across reloads, such as the user's input. Writing is synchronous, as the page may
 * be closed at any time.
 */
export const shareDraft = {
    read: <T>(): Partial<T> => unstoredDraft ?? readStoredDraft(shareId),
    write(draft: object): void {
        try {
            localStorage.setItem(draftKey(shareId), JSON.stringify(draft));
            unstoredDraft = undefined;
        } catch {
            unstoredDraft = draft;
        }
    },
};

/**
 * Reserves this page's share for the user, or with an empty id, for the one who begins to sign in on this page. Returns
 * false if it belongs to somebody else.
 */
export function reserveShare(userId: string): boolean {
    const draft = shareDraft.read<Owned>();
    const isOwn = isOwnedBy(userId, draft);
    if (isOwn && shareId) {
        shareDraft.write({...draft, ownerId: userId});
    }
    return isOwn;
}

/** Deletes a share and its draft: by default, the share that this page shows. */
export async function deleteShare(id = shareId): Promise<void> {
    localStorage.removeItem(draftKey(id));
    await (await caches.open(SHARES_CACHE)).delete(`/${id}`);
}

/** Closes the window. If the browser refuses, because the app was open in it before, returns to the app. */
export function leaveSharePage(): void {
    window.close();
    const app = globalThis.navigation?.entries().findLast(({url}) => url && new URL(url).pathname !== SHARE_PAGE);
    if (app) {
        // Opening the app once more would add a page to the history, which Back then has to leave, too.
        navigation.traverseTo(app.key);
    } else {
        location.replace('/');
    }
}

/** Calls the listener when the user returns from a share page to the app, if the browser has kept the app in memory. */
export const onReturnToApp = (listener: () => void): void =>
    addEventListener('pageshow', ({persisted}: PageTransitionEvent) => persisted && listener());

/** Returns the ids of the stored shares for whose draft the condition holds. */
async function findShares(isWanted: (draft: Owned) => boolean): Promise<string[]> {
    if (!(await globalThis.caches?.has(SHARES_CACHE))) {
        return [];
    }
    const stored = await (await caches.open(SHARES_CACHE)).keys();
    return stored.map(({url}) => new URL(url).pathname.slice(1)).filter(id => isWanted(readStoredDraft(id)));
}

/**
 * Returns the ids of the user's shares that were neither sent nor discarded. A share whose page was closed while it was
 * loading is everybody's.
 */
export const findUnfinishedShares = (userId: string): Promise<string[]> =>
    findShares(draft => isOwnedBy(userId, draft));

/** Returns the ids of the user's unfinished shares that are open in no tab. */
export async function findClosedShares(userId: string): Promise<string[]> {
    const ids = await findUnfinishedShares(userId);
    if (!ids.length) {
        // Pages that were opened without https have neither shares nor locks.
        return ids;
    }
    const {held = []} = await navigator.locks.query();
    return ids.filter(id => !held.some(({name}) => name === lockName(id)));
}

/** Leaves the app for the page of a share. */
export const openShare = (id: string): void => location.assign(`${SHARE_PAGE}?${id}`);

/** Whether the app was opened from the page of this share, which sends the user here to sign in. */
export const comesFromShare = (id: string): boolean => document.referrer === `${location.origin}${SHARE_PAGE}?${id}`;

/**
 * Deletes the shares that arrived while nobody was signed in. Only the one whose page has sent the user here to sign in
 * stays: that page reserves it for the user when it opens again.
 */
export async function deleteSharesOfNobody(): Promise<void> {
    for (const id of await findShares(({ownerId}) => ownerId === '')) {
        if (comesFromShare(id)) {
            localStorage.removeItem(draftKey(id));
        } else {
            await deleteShare(id);
        }
    }
}
