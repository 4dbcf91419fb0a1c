/** Long enough for a slow device, and for somebody who reads the file before saving it. */
const LENT_FOR = 600_000;

/** An address under which the browser finds the file for a while. */
export function lendAddress(file: Blob): string {
    const address = URL.createObjectURL(file);
    setTimeout(() => URL.revokeObjectURL(address), LENT_FOR);
    return address;
}

/** Puts a file among the user's downloads, from where any app can open it. */
export function saveFile(file: File): void {
    const link = document.createElement('a');
    link.href = lendAddress(file);
    link.download = file.name;
    link.click();
}
