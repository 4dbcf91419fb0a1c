import {expect, test} from 'vitest';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {collectSearchItems, searchSidebar} from './search_sections';

const channel = (id: string, type: ChannelType, display_name: string, name = id) =>
    ({id, type, name, display_name, delete_at: 0}) as ChannelRecord;
const user = (id: string, first_name: string, last_name: string) =>
    ({id, username: id, first_name, last_name, nickname: '', email: `${id}@example.org`, delete_at: 0}) as UserRecord;

const people = [
    user('me', 'Maya', 'Lind'),
    user('ben', 'Ben', 'Okafor'),
    user('cleo', 'Cleo', 'Marsh'),
    user('dana', 'Dana', 'Roth'),
    user('eli', 'Eli', 'Marsh'),
];

const items = collectSearchItems({
    lists: {
        unreadChannels: [channel('u', 'O', 'İlanlar')],
        favoriteChannels: [channel('f', 'O', 'Field Trials'), channel('fg', 'G', 'Old friends')],
        publicChannels: [channel('p', 'O', 'Design')],
        privateChannels: [],
        directAndGroupChannels: [channel('db', 'D', 'ben', 'ben__me'), channel('g', 'G', 'Cleo, Dana')],
    },
    otherChannels: [channel('o', 'O', 'Marshland')],
    archivedChannels: [channel('x', 'O', 'Marsh 2020')],
    profiles: new Map(people.map(each => [each.id, each])),
    people,
    members: {g: new Set(['me', 'cleo', 'dana'])},
    closedIds: ['dana'],
    currentUserId: 'me',
    nameDisplay: 'full_name',
    locale: 'en',
});

test.each([
    [' ', 'p', ['unreads: u', 'dms: ben g dana fg', 'channels: p f', 'members: cleo eli', 'nonmembers: o']],
    [
        '',
        'x',
        ['unreads: u', 'dms: ben g dana fg', 'channels: p f', 'members: cleo eli', 'nonmembers: o', 'archived: x'],
    ],
    ['@MARSH ', 'p', ['dms: g', 'members: cleo eli', 'nonmembers: o', 'archived: x']],
    ['okafor', 'p', ['dms: ben']],
    ['trial', 'p', ['channels: f']],
    ['ilan', 'p', ['unreads: u']],
    ['nobody', 'p', []],
])('"%s" in %s finds %j', (term, current, expected) => {
    const sections = searchSidebar(items, term, current);
    expect(sections.map(({id, data}) => `${id}: ${data.map(each => each.id).join(' ')}`)).toEqual(expected);
});

test('a build can choose the sections', () => {
    const sections = searchSidebar(items, '', 'p', ['channels', 'unknown', 'dms']);
    expect(sections.map(({id}) => id)).toEqual(['channels', 'dms']);
});
