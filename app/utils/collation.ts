import {memoize} from './memoize';

/** Returns the sort order of a locale. Digits sort by value: "9" before "10". An invalid locale gives the English order. */
export const collator = memoize((locale): Intl.Collator => {
    try {
        return new Intl.Collator(locale, {numeric: true});
    } catch {
        return new Intl.Collator('en', {numeric: true});
    }
});
