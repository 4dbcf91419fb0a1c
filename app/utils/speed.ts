/** Where something was at a moment, along one axis. */
export interface Move {
    at: number;
    to: number;
}

const RECENT = 80;

/** How fast it went at last, for a finger that rested before it let go has no speed. Both are in the moves' units. */
export function speedOf(moves: readonly Move[], now: number): number {
    const recent = moves.filter(({at}) => now - at < RECENT);
    const [first, last] = [recent.at(0), recent.at(-1)];
    return first && last && last.at > first.at ? (last.to - first.to) / (last.at - first.at) : 0;
}
