/**
 * Detects outdated answers, such as those of a search for a text that the user has changed since:
 *
 *     const begin = latestOnly();
 *     const isLatest = begin();
 *     const results = await search(text);
 *     if (isLatest()) { show(results); }
 */
export function latestOnly(): () => () => boolean {
    let latest = 0;
    return () => {
        latest += 1;
        const own = latest;
        return () => own === latest;
    };
}
