import {expect, it} from 'vitest';
import {typing} from './typing';

it('keeps showing a user who typed again before the first timeout', () => {
    const at = (now: number, userId = 'u') => ({id: 'c', userId, now});
    const twice = [at(100), at(200), at(300, '')].reduce((state, data) => typing(state, {type: 'typing', data}), {});
    expect(typing(twice, {type: 'stop_typing', data: at(100)})).toEqual({c: {u: 200}});
    expect(typing(twice, {type: 'stop_typing', data: at(200)})).toEqual({});
});
