/** Shown after the recently used emoji. */
const DEFAULT_EMOJIS = ['thumbsup', 'smiley', 'white_check_mark', 'heart', 'eyes', 'raised_hands'];

const MAX_REACTIONS = 6;

/**
 * Returns the names of six emoji: the recently used ones, then default ones. `indices` has the same number for all
 * names of an emoji (`+1`, `thumbsup`), so that no default one repeats a recent one.
 */
export function chooseQuickReactions(recent: readonly string[], indices?: ReadonlyMap<string, number>): string[] {
    const identify = (name: string) => indices?.get(name) ?? name;
    const known = new Set(recent.map(identify));
    return [...recent, ...DEFAULT_EMOJIS.filter(name => !known.has(identify(name)))].slice(0, MAX_REACTIONS);
}
