import type en from './en.json';

/** The ids of all texts that users read. The type check rejects ids that the English catalog lacks. */
export type MessageId = keyof typeof en;

/** Message id to text in ICU syntax, in which an apostrophe is an ordinary character. */
export type TranslationCatalog = Partial<Record<MessageId, string>>;

/** The English texts of all modules that have been loaded. */
export const sourceCatalog = {} as Record<MessageId, string>;

/** Adds the English texts of a module. The build inserts a call into each module that uses texts. */
export const registerTexts = (texts: TranslationCatalog): void => {
    Object.assign(sourceCatalog, texts);
};
