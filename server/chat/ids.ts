import {randomInt} from 'node:crypto';

const LETTERS = 'ybndrfg8ejkmcpqxot1uwisza345h769';
const LENGTH = 26;

/** Sessions and links are open to whoever knows their ids, so nobody may be able to guess one. */
const unpredictable = (): number => randomInt(2 ** 32) / 2 ** 32;

/** Ids as a chat server makes them: 26 letters and digits. */
export function randomId(random: () => number = unpredictable): string {
    return Array.from({length: LENGTH}, () => LETTERS[Math.floor(random() * LETTERS.length)]).join('');
}
