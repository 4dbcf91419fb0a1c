/** Makes a thing the first time that it is asked for, one for each key, and keeps it: all of them, or the `most` last. */
export function perKey<T, K = string>(create: (key: K) => T, most = Number.POSITIVE_INFINITY): (key: K) => T {
    const kept = new Map<K, T>();
    return key => {
        const known = kept.get(key);
        if (known !== undefined) {
            return known;
        }
        const made = create(key);
        if (kept.size >= most) {
            kept.delete(kept.keys().next().value as K);
        }
        kept.set(key, made);
        return made;
    };
}
