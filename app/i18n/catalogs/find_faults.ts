/*
 * Compares translated texts with the English ones by features that survive translation, such as
 * placeholders, links and line breaks. `findFaults` chooses the ids to check and passes each
 * present text on. Texts that must stay English are settled by equality alone. For the others, the
 * English features are first adjusted by the language's rules and then compared one by one. An
 * empty result means that the catalog fits.
 */
import {isDeepStrictEqual} from 'node:util';
import en from '../en.json';
import type {MessageId, TranslationCatalog} from '../messages';
import {catalogRules, type Pattern, sharedNames, type TranslatedLocale} from './rules';

/** Matches `{name}`, `{name, number}`, `{name, plural, one {…} other {…}}`, and the same with `select`. */
const PLACEHOLDER = /\{(\w+)(?:, (\w+)(?:, ((?:\w+ \{[^{}]*\} ?)+))?)?\}/g;
const BRANCH = /(\w+) \{([^{}]*)\}/g;

const findSorted = (text: string, pattern: RegExp): string[] => (text.match(pattern) ?? []).sort();

/**
 * The last matching pattern decides, so exceptions must follow the wildcard they limit. With
 * `['a.*', '!a.b']`, "a.c" is listed and "a.b" is not.
 */
function isListed(id: string, patterns: Pattern[] = []): boolean {
    const last = patterns.findLast(pattern =>
        pattern.endsWith('*') ? id.startsWith(pattern.slice(0, -1)) : id === pattern.replace('!', ''),
    );
    return last !== undefined && !last.startsWith('!');
}

/** Returns the plural categories that a language uses for whole numbers, and the two that every catalog has. */
function getPluralBranches(locale: string): string {
    const rules = new Intl.PluralRules(locale);
    // The counts 0 to 100 reveal the categories in use: Polish yields "few many one other".
    // Categories that only larger numbers have, such as the French "many" for a million, are not
    // demanded.
    const used = Array.from({length: 101}, (_, count) => rules.select(count));
    return [...new Set(['one', 'other', ...used])].sort().join(' ');
}

/**
 * Returns the plural branches together with their words, such as "one {# day}".
 */
const getPluralWords = (text: string): string[] =>
    findSorted(text, PLACEHOLDER)
        .filter(placeholder => placeholder.includes(', plural,'))
        .flatMap(plural => findSorted(plural.slice(1), BRANCH));

/** Returns the features of a text that its translation must have as well. */
const getFeatures = (text: string) => ({
    placeholders: [...text.matchAll(PLACEHOLDER)]
        .map(([, name, kind, branches = '']) => {
            // Only the branch keys are kept, since their words differ by language. "{count,
            // plural, one {# day} other {# days}}" becomes "count, plural, one other", and
            // "{name}" just "name".
            const keys = [...branches.matchAll(BRANCH)].map(([, key]) => key).sort();
            return [name, kind, keys.join(' ')].filter(Boolean).join(', ');
        })
        .sort(),
    otherBraces: findSorted(text.replace(PLACEHOLDER, ''), /[{}]/g),
    bold: findSorted(text, /\*\*(?! )[^*]+(?<! )\*\*/g).length,
    links: findSorted(text, /\[[^\]]+\]\(https:\/\/[^\s)]+\)/g).length,
    codeSpans: findSorted(text, /`[^`]*`/g),
    mentions: findSorted(text, /@(?:all|channel|here)\b/g),
    names: findSorted(text, /Corvantis|Halvane/g),
    listLength: /^[^ ,]+(?:,[^ ,]+){6,}$/.test(text) ? text.split(',').length : 1,
    lineBreaks: findSorted(text, /\n/g).length,
    outerSpaces: findSorted(text, /^[ \n]+|[ \n]+$/g),
});

type Features = ReturnType<typeof getFeatures>;

function getExpectedFeatures(tag: TranslatedLocale, id: MessageId): Features {
    const rules = catalogRules[tag];
    const features = getFeatures(en[id]);
    // Only English has a possessive ending that depends on the name.
    const unused = {'post_body.commentedOn': ['apostrophe'], ...rules.unused}[id] ?? [];
    const branches = isListed(id, rules.uninflected) ? 'one other' : getPluralBranches(tag);
    // The added commas let an unused "count" drop every placeholder of that name, and "count,
    // plural" only its plurals, but neither drops "counter". In the remaining plurals, the English
    // branches give way to those of the language.
    return {
        ...features,
        placeholders: features.placeholders
            .filter(placeholder => !unused.some(name => `${placeholder},`.startsWith(`${name},`)))
            .map(placeholder => placeholder.replace('plural, one other', `plural, ${branches}`)),
        codeSpans: rules.codeSpans?.[id] ?? features.codeSpans,
        ...(isListed(id, rules.unnamed) && {names: []}),
        ...(isListed(id, rules.unspaced) && {lineBreaks: 0, outerSpaces: []}),
    };
}

/**
 * Whether a text that equals the English one is probably untranslated. Single words can be the same in both languages.
 */
function isUntranslated(tag: TranslatedLocale, id: MessageId): boolean {
    // Placeholders are cut out first, so that their names don't count as words.
    const words = findSorted(en[id].replace(PLACEHOLDER, ''), /[a-z]+/gi);
    // A single word is suspicious only if its id sorts no later than `englishListedUpTo`.
    return words.length > 1 || (words.length > 0 && id <= (catalogRules[tag].englishListedUpTo ?? ''));
}

function findFaultsOfText(tag: TranslatedLocale, id: MessageId, text: string): string[] {
    const {english = [], englishPlurals, forbidden} = catalogRules[tag];
    // These texts must equal the English ones, so no other check applies to them.
    if (isListed(id, [...sharedNames, ...english])) {
        return text === en[id] ? [] : ['differs from English'];
    }
    const faults = [];
    if (text === en[id] && isUntranslated(tag, id)) {
        faults.push('is still in English');
    }
    if (isListed(id, englishPlurals) && !isDeepStrictEqual(getPluralWords(text), getPluralWords(en[id]))) {
        faults.push('has no English words in its plurals');
    }
    // The pattern must not have the `g` flag, with which `test` would start where its last match
    // ended.
    if (forbidden?.test(text)) {
        faults.push(`holds ${forbidden}`);
    }
    const features = getFeatures(text);
    for (const [name, expected] of Object.entries(getExpectedFeatures(tag, id))) {
        const actual = features[name as keyof Features];
        if (!isDeepStrictEqual(actual, expected)) {
            faults.push(`${name}: ${JSON.stringify(actual)} instead of ${JSON.stringify(expected)}`);
        }
    }
    return faults;
}

/**
 * Checks a catalog against the English one and the language's `catalogRules`. Each error starts with the message id.
 */
export function findFaults(tag: TranslatedLocale, catalog: TranslationCatalog): string[] {
    const expected = catalogRules[tag].differencesOnly ? [] : Object.keys(en);
    // The catalog's own ids are added so that those without an English text are reported too. With
    // `differencesOnly`, they are the only ones checked, and absent texts are no error.
    const ids = new Set([...expected, ...Object.keys(catalog)]) as Set<MessageId>;
    return [...ids].flatMap(id => {
        const text = catalog[id];
        if (!(id in en) || isListed(id, catalogRules[tag].missing)) {
            return text === undefined ? [] : [`${id} is not a text of this catalog`];
        }
        // An empty text counts as missing.
        return text ? findFaultsOfText(tag, id, text).map(fault => `${id} ${fault}`) : [`${id} is missing`];
    });
}
