import {memoize} from './memoize';

/** Returns the sort order of a locale, or of English for an invalid one. Digits sort by value: "9" before "10". */
export const collator = memoize((locale): Intl.Collator => {
    try {
        return new Intl.Collator(locale, {numeric: true});
    } catch {
        return new Intl.Collator('en', {numeric: true});
    }
});
