/** Long enough for a slow device, and for a user who reads the file before saving it. */
const URL_LIFETIME_MS = 600_000;

/** Creates a URL for a file, which is valid for ten minutes. */
export function createTemporaryUrl(file: Blob): string {
    const url = URL.createObjectURL(file);
    setTimeout(() => URL.revokeObjectURL(url), URL_LIFETIME_MS);
    return url;
}

/** Saves a file to the user's downloads. */
export function saveFile(file: File): void {
    const link = document.createElement('a');
    link.href = createTemporaryUrl(file);
    link.download = file.name;
    link.click();
}
