/** Pages without a secure address have no clipboard, but may answer the browser's own command to copy. */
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

/** Has to be called by a press. */
export const copyText = async (text: string): Promise<void> =>
    isSecureContext ? navigator.clipboard.writeText(text) : copyByCommand(text);
