import {perKey} from './per_key';

/** Sorts texts as readers of the locale expect, runs of digits by their value. English serves for a malformed tag. */
export const collator = perKey((locale): Intl.Collator => {
    try {
        return new Intl.Collator(locale, {numeric: true});
    } catch {
        return new Intl.Collator('en', {numeric: true});
    }
});
