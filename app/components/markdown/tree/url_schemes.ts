import type {MarkdownIt} from 'markdown-it';
import {getScheme} from '@/model/links';
import {CJK} from './highlight_mentions';

type Links = MarkdownIt['linkify'];

const PHONE_NUMBER = /\+?\d[\d().-]+\d/y;

const WWW = 'www.';

const getMatchLength = (pattern: RegExp, text: string, position: number): number => {
    pattern.lastIndex = position;
    return pattern.exec(text)?.[0].length ?? 0;
};

/**
 * The punctuation of a sentence after a URL, what closes bold or crossed-out text there, and invisible marks of the writing
 * direction.
 */
const PUNCTUATION = '*~.,:;!?\u200e\u200f\u202c\u2069';

/**
 * Keeps the punctuation after a URL out of the link. The library does so only before a space, but not in "(See
 * https://a.org/b.)" or "https://a.org/b: read this", where the link would lead to a missing page. A quotation mark also
 * ends the URL, as in JSON, where a backslash can precede it.
 */
function endBeforePunctuation(links: Links): void {
    const getLength = links.testSchemaAt.bind(links);
    links.testSchemaAt = (text, scheme, position) => {
        const [url = ''] = text.slice(position, position + getLength(text, scheme, position)).split(/\\?"/, 1);
        let {length} = url;
        while (length > 0 && PUNCTUATION.includes(text.charAt(position + length - 1))) {
            length -= 1;
        }
        return length;
    };
}

/**
 * Ends URLs and mail addresses before a Chinese, Japanese or Korean word, which follows without a space, as in
 * "a.jpをご覧ください" and "a.jp/b1から". The library would read on. A domain such as "b堂.jp" and a path such as "/京都" still
 * belong to the URL.
 */
function endBeforeWord({re}: Links): void {
    const word = CJK.source;
    const getHostEnd = re.get_host_terminator.bind(re);
    re.get_host_terminator = () =>
        new RegExp(
            String.raw`(?:(?<!\.[a-z]+${word}[^\s./@]*)${getHostEnd().source}|(?=${word})(?<=\.[a-z]+(?::\d+)?))`,
        );
    const getPathEnd = re.get_path_terminator.bind(re);
    re.get_path_terminator = () => new RegExp(String.raw`${getPathEnd().source}|(?<=[a-z\d])${word}`);
}

/**
 * Registers the patterns of URLs that become links without markup. They need a scheme or "www.", so that "readme.md"
 * stays a file name.
 */
export function registerLinkPatterns(links: Links): void {
    endBeforeWord(links);
    links
        .add('//', null)
        .add('tel:', {validate: (text, position) => getMatchLength(PHONE_NUMBER, text, position)})
        .add(WWW, {
            validate: (text, position, {re}) => getMatchLength(re.get_relative_proto_validator(), text, position),
            normalize: match => {
                match.url = `http://${match.url}`;
            },
        });
    endBeforePunctuation(links);
}

const registeredSchemes = new Set(['http', 'https', 'ftp', 'mailto', 'tel']);

/** Adds the schemes of a server. They stay registered for all servers, so `urlFilter` checks each link again. */
export function registerSchemes(links: Links, schemes: readonly string[]): void {
    for (const scheme of schemes.map(name => name.toLowerCase())) {
        if (scheme && !registeredSchemes.has(scheme)) {
            registeredSchemes.add(scheme);
            links.add(`${scheme}:`, {
                validate: (text, position, self) => self.testSchemaAt(text, 'http:', position),
            });
        }
    }
}

/** Whether a URL becomes a link without markup: if its scheme is in the list, or if it has none. */
export function urlFilter(url: string, schemes: readonly string[]): boolean {
    const scheme = getScheme(url);
    return !scheme || schemes.includes(scheme);
}
