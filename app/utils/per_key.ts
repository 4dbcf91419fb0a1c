/** Makes a thing the first time that it is asked for, one for each key, and keeps it. */
export function perKey<T, K = string>(create: (key: K) => T): (key: K) => T {
    const kept = new Map<K, T>();
    return key => {
        const known = kept.get(key);
        if (known !== undefined) {
            return known;
        }
        const made = create(key);
        kept.set(key, made);
        return made;
    };
}
