/** Returns a 32-bit hash of a text, which can be negative. */
export function hashCode(text = ''): number {
    let hash = 0;
    for (let index = 0; index < text.length; index++) {
        hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
    }
    return hash;
}
