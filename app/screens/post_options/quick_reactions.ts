/** They follow the emoji that the user took last. */
const DEFAULT_EMOJIS = ['thumbsup', 'smiley', 'white_check_mark', 'heart', 'eyes', 'raised_hands'];

const SHOWN = 6;

/** An emoji goes by several names, which all have one index. */
export function chooseQuickReactions(recent: readonly string[], indices?: ReadonlyMap<string, number>): string[] {
    const identify = (name: string) => indices?.get(name) ?? name;
    const known = new Set(recent.map(identify));
    return [...recent, ...DEFAULT_EMOJIS.filter(name => !known.has(identify(name)))].slice(0, SHOWN);
}
