import {expect, it} from 'vitest';
import {soak} from './soak';

it.concurrent.each([
    ['connections can be resumed, and threads are not collapsed', 0],
    ['connections can be resumed, threads are collapsed, and a second window is opened and closed', 5],
    ['connections can’t be resumed, and threads are not collapsed', 2],
    ['connections can’t be resumed, threads are collapsed, and a second window is opened and closed', 7],
])('no message is lost, duplicated or in the wrong order on bad networks when %s', async (_how, seed) => {
    await expect(soak({seed, messages: 150})).resolves.toBeUndefined();
});
