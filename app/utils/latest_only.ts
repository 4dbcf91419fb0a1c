/**
 * For things that the user wants one after the other, each in place of the last: every call begins one, and gives the
 * question whether it is still the latest.
 */
export function latestOnly(): () => () => boolean {
    let latest = 0;
    return () => {
        latest += 1;
        const own = latest;
        return () => own === latest;
    };
}
