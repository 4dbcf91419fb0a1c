import {expect, it} from 'vitest';
import {generateId, isGeneratedId} from './generate_id';

it("tells the client's ids from those of the server, which may begin alike", () => {
    expect([generateId(), 'uidmdbcap7t43dgsyy5zqiydiy'].map(isGeneratedId)).toEqual([true, false]);
});
