/** Makes a thing the first time that it is asked for, one for each key, and keeps it. */
export function perKey<T>(create: (key: string) => T): (key: string) => T {
    const kept = new Map<string, T>();
    return key => {
        const known = kept.get(key) ?? create(key);
        kept.set(key, known);
        return known;
    };
}
