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

/**
 * Pastes lists as plain lines. Firefox indents the lines of a copied list, also those of several copied messages, and
 * Markdown would show them as code.
 */
export function unindentPastedLists(): void {
    if (!userAgent.includes('Firefox/')) {
        return;
    }
    document.addEventListener('paste', event => {
        const [html = '', text = ''] = ['text/html', 'text/plain'].map(type => event.clipboardData?.getData(type));
        if (!event.defaultPrevented && /<li\b/.test(html) && !/<pre\b/.test(html)) {
            event.preventDefault();
            document.execCommand('insertText', false, removeIndents(text));
        }
    });
}
