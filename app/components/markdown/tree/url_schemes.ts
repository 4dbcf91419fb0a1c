import type {MarkdownIt} from 'markdown-it';
import {getScheme} from '@/model/links';

type Links = MarkdownIt['linkify'];

const PHONE_NUMBER = /\+?\d[\d().-]+\d/y;

const WWW = 'www.';

const lengthOf = (pattern: RegExp, text: string, position: number): number => {
    pattern.lastIndex = position;
    return pattern.exec(text)?.[0].length ?? 0;
};

/** Addresses become links by their scheme or by "www."; "readme.md" is a file. */
export function recogniseAddresses(links: Links): void {
    links
        .add('//', null)
        .add('tel:', {validate: (text, position) => lengthOf(PHONE_NUMBER, text, position)})
        .add(WWW, {
            validate: (text, position, {re}) => lengthOf(re.get_relative_proto_validator(), text, position),
            normalize: match => {
                match.url = `http://${match.url}`;
            },
        });
}

const known = new Set(['http', 'https', 'ftp', 'mailto', 'tel']);

/** Servers add schemes of their own. Which of them count for a text is up to `urlFilter`. */
export function recogniseSchemes(links: Links, schemes: readonly string[]): void {
    for (const scheme of schemes.map(name => name.toLowerCase())) {
        if (scheme && !known.has(scheme)) {
            known.add(scheme);
            links.add(`${scheme}:`, {
                validate: (text, position, self) => self.testSchemaAt(text, 'http:', position),
            });
        }
    }
}

/** Whether an address becomes a link without further markup. */
export function urlFilter(url: string, schemes: readonly string[]): boolean {
    const scheme = getScheme(url);
    return !scheme || schemes.includes(scheme);
}
