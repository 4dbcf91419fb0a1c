import {expect, it} from 'vitest';
import {getLastPostId, getLastPostIndex} from './posts';

it('finds the last post among items', () => {
    const items = ['start-of-new-messages', 'b', 'user-activity-a_z', 'date-1'];
    expect([getLastPostId(items), getLastPostIndex(items)]).toEqual(['z', 2]);
    expect([getLastPostId([]), getLastPostIndex(['date-1'])]).toEqual(['', 0]);
});
