/** A movement of a finger along one axis: the time (`at`) and the new position (`to`). */
export interface Move {
    at: number;
    to: number;
}

const MAX_AGE_MS = 80;

/**
 * Returns the speed of the last 80 ms, in units of `to` per unit of `at`. Zero if the finger rested before it was
 * lifted.
 */
export function speedOf(moves: readonly Move[], now: number): number {
    const recent = moves.filter(({at}) => now - at < MAX_AGE_MS);
    const [first, last] = [recent.at(0), recent.at(-1)];
    return first && last && last.at > first.at ? (last.to - first.to) / (last.at - first.at) : 0;
}
