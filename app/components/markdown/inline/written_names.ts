/** Finds what a name in a sentence stands for: its last characters may belong to the sentence. */
export function findByWrittenName<T>(
    written: string,
    ending: RegExp,
    find: (name: string) => T | undefined,
): T | undefined {
    for (let name = written; name; name = name.slice(0, -1)) {
        const found = find(name);
        if (found || !ending.test(name)) {
            return found;
        }
    }
    return undefined;
}
