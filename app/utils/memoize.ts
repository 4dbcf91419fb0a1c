/**
 * Caches the result of a function for each key, unless it is undefined. With `maxSize`, the oldest result is dropped
 * when there are more.
 */
export function memoize<T, K = string>(create: (key: K) => T, maxSize = Number.POSITIVE_INFINITY): (key: K) => T {
    const cache = new Map<K, T>();
    return key => {
        const cached = cache.get(key);
        if (cached !== undefined) {
            return cached;
        }
        const created = create(key);
        if (cache.size >= maxSize) {
            cache.delete(cache.keys().next().value as K);
        }
        cache.set(key, created);
        return created;
    };
}
