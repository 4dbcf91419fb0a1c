import {expect, it} from 'vitest';
import {soak} from './soak';

/*
 * `npm run soak` runs these tests alone. They take more messages, and another seed:
 *
 *     SEED=12 MESSAGES=5000 npm run soak
 */

const {SEED, MESSAGES = 150} = process.env;
const messages = Number(MESSAGES);

/** The seeds differ in whether connections can be resumed, threads are collapsed, and a second window is opened. */
const seeds = SEED ? [Number(SEED)] : [0, 5, 2, 7];

it.concurrent.each(seeds)(
    'no message is lost, duplicated or in the wrong order on bad networks with the seed %i',
    async seed => expect(soak({seed, messages})).resolves.toBeUndefined(),
    // Only ends tests that hang. A message takes 50 ms, but a second or more on a busy machine.
    10_000 * messages,
);
