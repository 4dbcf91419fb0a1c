/*
 * A document has one entry in the database for each of its texts, and one for its version. Each removal of the document
 * leaves an entry for good. Because of it, tabs that have read the removed document can't write it again.
 */

/** The texts of a document by their names. */
export type Texts = Map<string, string>;

/** The new texts by name. Those that are deleted are undefined. */
export type TextChanges = Map<string, string | undefined>;

/** `life` counts how often the document was removed. */
export interface Life {
    key: string;
    life: number;
}

/** A document of an earlier version of the app, which had only one text. */
export interface WholeDocument extends Life {
    text?: string;
}

export const isConflict = (error: unknown) => error instanceof DOMException && error.name === 'ConstraintError';

export const textKey = (key: string, name: string) => [key, 'text', name];
export const versionKey = (key: string, version: string) => [key, 'version', version];
export const removalKey = ({key, life}: Life) => [key, life];
export const getLastPart = (entryKey?: IDBValidKey) => String([entryKey].flat(2).at(-1));
/** The range of all entries of one kind. IndexedDB sorts lists after all texts. */
export const getRange = (key: string, kind: 'text' | 'version') => IDBKeyRange.bound([key, kind], [key, kind, []]);

export function deleteDocument(store: IDBObjectStore, key: string): void {
    store.delete(key);
    store.delete(getRange(key, 'version'));
    store.delete(getRange(key, 'text'));
}

export function writeTexts(store: IDBObjectStore, key: string, changes: TextChanges): void {
    for (const [name, text] of changes) {
        if (text === undefined) {
            store.delete(textKey(key, name));
        } else {
            store.put(text, textKey(key, name));
        }
    }
}
