/**
 * Looks a name up that was typed in a sentence. While nothing is found, characters that match `ending` are removed from
 * its end: for "sam._" this tries "sam._", "sam." and "sam".
 */
export function findByTypedName<T>(
    typedName: string,
    ending: RegExp,
    find: (name: string) => T | undefined,
): T | undefined {
    for (let name = typedName; name; name = name.slice(0, -1)) {
        const found = find(name);
        if (found || !ending.test(name)) {
            return found;
        }
    }
    return undefined;
}
