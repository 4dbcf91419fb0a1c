import {userAgent} from './device';

/** Copies without `navigator.clipboard`, which exists only on pages opened with https. */
function copyByCommand(text: string): void {
    const fill = (event: ClipboardEvent) => {
        event.clipboardData?.setData('text/plain', text);
        event.preventDefault();
    };
    document.addEventListener('copy', fill, {once: true});
    if (!document.execCommand('copy')) {
        document.removeEventListener('copy', fill);
        throw new Error('The browser copied nothing.');
    }
}

/** Copies a text to the clipboard. Throws if the browser refuses, as it does outside the handler of a tap or key. */
export const copyText = async (text: string): Promise<void> =>
    isSecureContext ? navigator.clipboard.writeText(text) : copyByCommand(text);

/**
 * Like `copyText`, but for a text that still has to load. Call it before the request is answered, because Safari refuses
 * to copy after that.
 */
export async function copyLoadingText(text: Promise<string>): Promise<void> {
    if (!isSecureContext) {
        copyByCommand(await text);
        return;
    }
    const content = text.then(loaded => new Blob([loaded], {type: 'text/plain'}));
    await navigator.clipboard.write([new ClipboardItem({'text/plain': content})]);
}

/** Removes the spaces that consecutive indented lines have in common. */
const removeIndents = (text: string): string =>
    text.replace(/(?:^ {4}.*\n?)+/gm, lines => {
        const [shortest = ''] = lines.match(/^ +/gm)?.sort() ?? [];
        return lines.replace(new RegExp(`^${shortest}`, 'gm'), '');
    });

/** Replaces the names of people and channels by those of their links: "@Ada Lovelace" by "@ada", which mentions her. */
function replaceShownNames(text: string, html: string): string {
    if (!/#[@~]/.test(html)) {
        return text;
    }
    // The browser would report each style as forbidden by the page's content policy.
    const plain = html.replace(/\sstyle=(?:"[^"]*"|'[^']*')/g, '');
    const links = new DOMParser().parseFromString(plain, 'text/html').querySelectorAll('a');
    let result = '';
    let rest = text;
    for (const {hash, textContent: shown} of links) {
        const start = rest.indexOf(shown);
        if (/^#[@~]/.test(hash) && shown.startsWith(hash.charAt(1)) && start >= 0) {
            result += rest.slice(0, start) + hash.slice(1);
            rest = rest.slice(start + shown.length);
        }
    }
    return result + rest;
}

/**
 * Pastes parts of messages as somebody would type them: with the names that mention people, and with lists as plain
 * lines. Firefox indents the lines of a copied list, also those of several copied messages, and Markdown would show
 * them as code.
 */
export function pasteAsTyped(): void {
    document.addEventListener('paste', event => {
        const [html = '', text = ''] = ['text/html', 'text/plain'].map(type => event.clipboardData?.getData(type));
        const isIndented = userAgent.includes('Firefox/') && /<li\b/.test(html) && !/<pre\b/.test(html);
        const typed = replaceShownNames(isIndented ? removeIndents(text) : text, html);
        if (!event.defaultPrevented && typed !== text && document.execCommand('insertText', false, typed)) {
            event.preventDefault();
        }
    });
}
