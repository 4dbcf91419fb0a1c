import {expect, it} from 'vitest';
import {soak} from './soak';

it.concurrent.each([
    ['live events can be taken up again and replies stand in the channel', 0],
    ['live events can be taken up again and replies stand apart', 1],
    ['what was missed is lost and replies stand in the channel', 2],
    ['what was missed is lost and replies stand apart', 3],
])('nothing is lost, doubled or out of order on bad lines when %s', async (_how, seed) => {
    await expect(soak({seed, messages: 150})).resolves.toBeUndefined();
});
