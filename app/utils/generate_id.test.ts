/*
 * Checks that the prefix alone, without a hyphen, is not enough.
 */
import {expect, it} from 'vitest';
import {generateId, isGeneratedId} from './generate_id';

it("recognises the client's ids, and not an id of the server that begins alike", () => {
    expect([generateId(), 'uidmdbcap7t43dgsyy5zqiydiy'].map(isGeneratedId)).toEqual([true, false]);
});
