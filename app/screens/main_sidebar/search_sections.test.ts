/*
 * Checks which rows a term finds in a small made-up sidebar, in which sections and in which order.
 * The items are collected once and shared by the tests, which only read them. The last test
 * collects again from changed lists, to see how new results fit into those already shown.
 */
import {expect, test} from 'vitest';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import {collectSearchItems, searchSidebar} from './search_sections';

/**
 * A direct channel needs an explicit name such as "ben__me", because the teammate's id is read
 * from it.
 */
const channel = (id: string, type: ChannelType, display_name: string, name = id) =>
    ({id, type, name, display_name, delete_at: 0}) as ChannelRecord;
/**
 * The addresses share one domain, which the rows with "exam" rely on.
 */
const user = (id: string, first_name: string, last_name: string) =>
    ({id, username: id, first_name, last_name, nickname: '', email: `${id}@example.org`, delete_at: 0}) as UserRecord;

const people = [
    user('me', 'Maya', 'Lind'),
    user('ben', 'Ben', 'Okafor'),
    user('cleo', 'Cleo', 'Marsh'),
    user('dana', 'Dana', 'Roth'),
    user('eli', 'Eli', 'Marsh'),
];

const design = channel('p', 'O', 'Design');
const withBen = channel('db', 'D', 'ben', 'ben__me');
const favoriteGroup = channel('fg', 'G', 'Old friends');
/**
 * Dana's profile is stored, so the person `dana` replaces the channel `dd`. Without a profile for
 * Faye, the channel `df` is listed itself.
 */
const closedFavorites = [channel('dd', 'D', 'dana', 'dana__me'), channel('df', 'D', 'faye', 'faye__me')];
const group = channel('g', 'G', 'Cleo, Dana');
/**
 * Only in `myChannels`, like a group that the sidebar hides.
 */
const hiddenGroup = channel('h', 'G', 'Gardeners');

const sources = {
    lists: {
        unreadChannels: [channel('u', 'O', 'İlanlar')],
        favoriteChannels: [channel('f', 'O', 'Field Trials'), favoriteGroup, ...closedFavorites],
        publicChannels: [design],
        privateChannels: [],
        directAndGroupChannels: [withBen, group],
    },
    myChannels: [favoriteGroup, group, hiddenGroup],
    otherChannels: [channel('o', 'O', 'Marshland')],
    archivedChannels: [channel('x', 'O', 'Marsh 2020')],
    profiles: new Map(people.map(each => [each.id, each])),
    people,
    members: {g: new Set(['me', 'cleo', 'dana'])},
    // The profile of the second one is not stored.
    closedIds: ['dana', 'faye'],
    currentUserId: 'me',
    nameDisplay: 'full_name',
    locale: 'en',
};
const items = collectSearchItems(sources);

const describe = (sections: ReturnType<typeof searchSidebar>) =>
    sections.map(({id, data}) => `${id}: ${data.map(each => each.id).join(' ')}`);

test.each([
    [' ', 'p', ['unreads: u', 'dms: ben g dana df h fg', 'channels: p f', 'members: cleo eli', 'nonmembers: o']],
    [
        '',
        'x',
        ['unreads: u', 'dms: ben g dana df h fg', 'channels: p f', 'members: cleo eli', 'nonmembers: o', 'archived: x'],
    ],
    ['@MARSH ', 'p', ['dms: g', 'members: cleo eli', 'nonmembers: o', 'archived: x']],
    ['okafor', 'p', ['dms: ben']],
    ['exam', 'p', []],
    ['LI@exam', 'p', ['members: eli']],
    ['trial', 'p', ['channels: f']],
    ['garden', 'p', ['dms: h']],
    ['ilan', 'p', ['unreads: u']],
    ['nobody', 'p', []],
])('"%s" in %s finds %j', (term, current, expected) => {
    expect(describe(searchSidebar(items, term, current))).toEqual(expected);
});

test('a build can choose the sections', () => {
    // The sections follow the given order, and the unknown key is skipped.
    const sections = searchSidebar(items, '', 'p', {order: ['channels', 'unknown', 'dms']});
    expect(sections.map(({id}) => id)).toEqual(['channels', 'dms']);
});

test('a person stays in place as a channel once they have written, and a lost channel disappears', () => {
    const shown = searchSidebar(items, '', 'p');
    // Ben's direct channel is now unread, and `p` is gone.
    const lists = {...sources.lists, unreadChannels: [withBen], publicChannels: [], directAndGroupChannels: [group]};
    const sections = searchSidebar(collectSearchItems({...sources, lists}), '', 'p', {shown});
    // `db` has the same channel name as the person `ben`, so it takes that row in `dms` instead of
    // opening a section of unreads.
    expect(describe(sections).slice(0, 2)).toEqual(['dms: db g dana df h fg', 'channels: f']);
    // The row still carries the mark from the unread channels it was collected with.
    expect(sections[0]?.data[0]).toMatchObject({isUnread: true});
});
