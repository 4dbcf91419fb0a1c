import {isDeepStrictEqual} from 'node:util';
import {expect, it} from 'vitest';
import en from '../en.json';
import {getTextIn, loadLocale} from '../locales';
import type {MessageId, TranslationCatalog} from '../messages';

/** Where a catalog differs on purpose from the English texts. */
interface Exceptions {
    /** Placeholders that the translation does without: all of a name, or one of a kind as in "count, plural". */
    unused?: {[Id in MessageId]?: string[]};
    /** Texts whose plurals read well after any number, and have no other branches than "one" and "other". */
    uninflected?: MessageId[];
    /** Texts whose code spans differ, mostly because quotation marks stand in for them. */
    codeSpans?: MessageId[];
    /** Texts without the line breaks and outer spaces of the English text. */
    unspaced?: MessageId[];
    /** Texts that don't name the app where the English text does. */
    unnamed?: MessageId[];
    /** A pattern that no text may match. */
    forbidden?: RegExp;
}

const androidTitles = {
    'mobile.android.photos_permission_denied_title': ['applicationName'],
    'mobile.android.videos_permission_denied_title': ['applicationName'],
};
const iosTitle = {'mobile.ios.photos_permission_denied_title': ['applicationName']};
const sessionExpired = {'mobile.session_expired': ['siteName', 'daysCount']};
const androidDescriptions: MessageId[] = [
    'mobile.android.photos_permission_denied_description',
    'mobile.android.videos_permission_denied_description',
];
const iosDescription = 'mobile.ios.photos_permission_denied_description';

const exceptions: Record<string, Exceptions> = {
    es: {unused: {...androidTitles, ...iosTitle, ...sessionExpired}},
    fr: {
        unused: {...androidTitles, ...iosTitle, ...sessionExpired},
        // Colons, question and exclamation marks and guillemets have a no-break space beside them.
        forbidden: /(?<!\u00a0)(?:[?!»]|:(?!\/\/|\d))|«(?!\u00a0)/,
    },
    hu: {
        // Nouns stay singular after a number.
        unused: {
            'mobile.post_textbox.entire_channel.message': ['totalMembers, plural'],
            'mobile.post_textbox.entire_channel.message.with_timezones': ['totalMembers, plural'],
            'mobile.post_textbox.entire_channel_here.message': ['totalMembers, plural'],
            'mobile.post_textbox.entire_channel_here.message.with_timezones': ['totalMembers, plural'],
        },
    },
    it: {unspaced: ['suggestion.mention.you']},
    ja: {
        unused: {'mobile.android.photos_permission_denied_title': ['applicationName'], ...iosTitle, ...sessionExpired},
        unnamed: androidDescriptions,
    },
    ko: {
        unused: {...androidTitles, ...iosTitle, ...sessionExpired},
        codeSpans: [
            'apps.error.parser.multiple_equal',
            'apps.error.parser.no_slash_start',
            'apps.error.parser.unexpected_flag',
            'apps.error.parser.unexpected_state',
            'apps.error.responses.form.no_form',
            'apps.error.responses.unknown_field_error',
        ],
        unnamed: [...androidDescriptions, iosDescription],
    },
    pl: {
        unused: androidTitles,
        uninflected: [
            'friendly_date.daysAgo',
            'friendly_date.hoursAgo',
            'friendly_date.minsAgo',
            'friendly_date.monthsAgo',
            'friendly_date.yearsAgo',
        ],
        unnamed: androidDescriptions,
    },
    'pt-BR': {unused: {...androidTitles, ...iosTitle}, unnamed: [...androidDescriptions, iosDescription]},
    ro: {
        unused: androidTitles,
        unnamed: [
            ...androidDescriptions,
            'mobile.camera_photo_permission_denied_description',
            'mobile.extension.title',
        ],
    },
    tr: {codeSpans: ['apps.error.responses.unknown_field_error']},
    'zh-CN': {
        unused: {
            'friendly_date.daysAgo': ['count, plural'],
            'friendly_date.hoursAgo': ['count, plural'],
            'friendly_date.minsAgo': ['count, plural'],
            'friendly_date.monthsAgo': ['count, plural'],
            'friendly_date.yearsAgo': ['count, plural'],
        },
        codeSpans: [
            'apps.error.responses.form.no_form',
            'apps.error.responses.navigate.no_submit',
            'apps.error.responses.navigate.no_url',
        ],
    },
    'zh-TW': {
        unused: {...androidTitles, ...iosTitle},
        unspaced: [
            'mobile.channel_info.alertMessageConvertChannel',
            'mobile.document_preview.failed_description',
            'mobile.downloader.disabled_description',
            'mobile.downloader.failed_description',
            'mobile.extension.file_error',
        ],
        unnamed: [...androidDescriptions, iosDescription],
    },
};

/** Matches `{name}`, `{name, number}`, `{name, plural, one {…} other {…}}`, and the same with `select`. */
const PLACEHOLDER = /\{(\w+)(?:, (\w+)(?:, ((?:\w+ \{[^{}]*\} ?)+))?)?\}/g;
const BRANCH = /(\w+) \{[^{}]*\}/g;

const findSorted = (text: string, pattern: RegExp): string[] => (text.match(pattern) ?? []).sort();

/** Returns the plural categories that a language uses for whole numbers, and the two that every catalog has. */
function getPluralBranches(locale: string): string {
    const rules = new Intl.PluralRules(locale);
    const used = Array.from({length: 101}, (_, count) => rules.select(count));
    return [...new Set(['one', 'other', ...used])].sort().join(' ');
}

/** Returns the features of a text that its translation must have as well. */
const getFeatures = (text: string) => ({
    isEmpty: text === '',
    placeholders: [...text.matchAll(PLACEHOLDER)]
        .map(([, name, kind, branches = '']) => {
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

function getExpectedFeatures(locale: string, id: MessageId): Partial<Features> {
    const {unused, uninflected, codeSpans, unspaced, unnamed} = exceptions[locale] ?? {};
    const features = getFeatures(en[id]);
    // Only English has a possessive ending that depends on the name.
    const names = {'post_body.commentedOn': ['apostrophe'], ...unused}[id] ?? [];
    const branches = uninflected?.includes(id) ? 'one other' : getPluralBranches(locale);
    return {
        ...features,
        placeholders: features.placeholders
            .filter(placeholder => !names.some(name => `${placeholder},`.startsWith(`${name},`)))
            .map(placeholder => placeholder.replace('plural, one other', `plural, ${branches}`)),
        ...(codeSpans?.includes(id) && {codeSpans: undefined}),
        ...(unnamed?.includes(id) && {names: []}),
        ...(unspaced?.includes(id) && {lineBreaks: 0, outerSpaces: []}),
    };
}

function findFaults(locale: string, id: MessageId, text: string): string[] {
    if (!(id in en)) {
        return [`${id} has no English text`];
    }
    if (text === en[id]) {
        return [];
    }
    const features = getFeatures(text);
    const faults = Object.entries(getExpectedFeatures(locale, id))
        .map(([name, expected]) => ({name, expected, actual: features[name as keyof Features]}))
        .filter(({expected, actual}) => expected !== undefined && !isDeepStrictEqual(actual, expected))
        .map(({name, expected, actual}) => `${name}: ${JSON.stringify(actual)} instead of ${JSON.stringify(expected)}`);
    const {forbidden} = exceptions[locale] ?? {};
    return [...faults, ...(forbidden?.test(text) ? [`holds ${forbidden}`] : [])].map(fault => `${id} ${fault}`);
}

const catalogs = import.meta.glob<TranslationCatalog>('./*.json', {import: 'default', eager: true});

it.each(Object.keys(catalogs))('the texts of "%s" fit the English ones', file => {
    const texts = Object.entries(catalogs[file] ?? {}) as Array<[MessageId, string]>;
    expect(texts.flatMap(([id, text]) => findFaults(file.slice(2, -5), id, text))).toEqual([]);
});

it('uses English plurals for texts that a catalog lacks', async () => {
    expect(await loadLocale('uk')).toBe('uk');
    expect(getTextIn('uk', 'friendly_date.daysAgo', {count: 21})).toBe('21 days ago');
});
