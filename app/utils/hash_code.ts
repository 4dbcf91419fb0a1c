/** A signed 32-bit hash, the same at every start. */
export function hashCode(text = ''): number {
    let hash = 0;
    for (let index = 0; index < text.length; index++) {
        hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
    }
    return hash;
}
