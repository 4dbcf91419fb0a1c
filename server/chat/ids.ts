import {randomInt} from 'node:crypto';

const LETTERS = 'ybndrfg8ejkmcpqxot1uwisza345h769';
const ID_LENGTH = 26;

/** Unlike `Math.random`, this is unpredictable, because ids are also used as secrets, such as session tokens. */
const secureRandom = (): number => randomInt(2 ** 32) / 2 ** 32;

/** Creates an id of 26 letters and digits, as clients expect it. Tests can pass a generator with repeatable numbers. */
export function randomId(random: () => number = secureRandom): string {
    return Array.from({length: ID_LENGTH}, () => LETTERS[Math.floor(random() * LETTERS.length)]).join('');
}
