import {expect, it} from 'vitest';
import {sortFileInfos} from './files';

it('sorts files by time, then by name with numeric order', () => {
    const files = [
        {name: 'file10', create_at: 1},
        {name: 'a', create_at: 2},
        {name: 'file2', create_at: 1},
    ];
    expect(sortFileInfos(files).map(({name}) => name)).toEqual(['file2', 'file10', 'a']);
});
