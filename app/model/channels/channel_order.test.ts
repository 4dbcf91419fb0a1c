import {expect, it} from 'vitest';
import {sortChannelsByDisplayName, sortChannelsByTypeAndDisplayName} from './channel_order';
import type {ChannelRecord} from './types';

const channel = (id: string, fields: Partial<ChannelRecord> = {}) =>
    ({id, name: id, display_name: id, type: 'O', last_post_at: 0, ...fields}) as ChannelRecord;

const ids = (channels: ChannelRecord[]) => channels.map(({id}) => id);

it('sorts by display name with numbers by value, then by name', () => {
    const channels = [
        channel('z', {display_name: 'Same'}),
        channel('ten', {display_name: 'room 10'}),
        channel('a', {display_name: 'Same'}),
        channel('two', {display_name: 'Room 2'}),
    ];
    expect(ids(channels.sort((a, b) => sortChannelsByDisplayName('en', a, b)))).toEqual(['two', 'ten', 'a', 'z']);
});

it('sorts by type, then by name without punctuation', () => {
    const channels = [
        channel('group', {type: 'G', display_name: 'Bea, Cid'}),
        channel('direct', {type: 'D', display_name: 'ann'}),
        channel('private', {type: 'P'}),
        channel('2', {display_name: '#ops'}),
        channel('1', {display_name: 'ops'}),
        channel('news', {display_name: '(news)'}),
    ];
    expect(ids(channels.sort((a, b) => sortChannelsByTypeAndDisplayName('en', a, b)))).toEqual([
        'news',
        '1',
        '2',
        'private',
        'direct',
        'group',
    ]);
});
