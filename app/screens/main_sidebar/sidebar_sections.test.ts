/*
 * Checks how sidebar sections are built from categories or, on servers without them, from legacy
 * sections. The tests call the two builders with plain records and compare ids, visible channels
 * and plus buttons, without a store.
 */
import {expect, test} from 'vitest';
import {keepPlaces} from '@/components/list/steady_rows/keep_places';
import type {CategoryType, ChannelCategoryRecord} from '@/model/channels/types';
import type {SidebarSection} from '@/store/selectors/sidebar/legacy_sections';
import {categorySections, legacySections} from './sidebar_sections';

const category = (type: CategoryType, channel_ids: string[], collapsed = false) =>
    ({id: type, type, display_name: `my ${type}`, channel_ids, collapsed}) as ChannelCategoryRecord;

/**
 * Writes each section as one line. `keepPlaces` starts with no earlier rows here, and the expected
 * lines have no empty optional sections, such as favorites.
 */
const outline = (sections: ReturnType<typeof categorySections>) =>
    keepPlaces([], sections, id => id).map(
        ({id, data, addAction}) => `${id}: ${data.join(' ')}${addAction ? ` + ${addAction}` : ''}`,
    );

// In the second case, "b" moves from its category to the unread section, and "x" is listed there
// although no category has it.
test.each([
    [[], 'a', ['channels: a b + choice', 'custom: + choice', 'direct_messages: d + conversation']],
    [
        ['b', 'x'],
        'a',
        ['unreads: b x', 'channels: a + choice', 'custom: + choice', 'direct_messages: d + conversation'],
    ],
])('with %j unread, the categories are %s', (unread, current, expected) => {
    const categories = [
        category('favorites', []),
        category('channels', ['a', 'b']),
        category('custom', []),
        category('direct_messages', ['d']),
    ];
    // A section without channels leaves two spaces before the plus sign, which are made one here.
    expect(outline(categorySections(categories, unread, current)).map(line => line.replace(/ +/g, ' '))).toEqual(
        expected,
    );
});

test('a collapsed category shows only the current channel, and can be expanded', () => {
    // The unread section comes first even when empty, so the category is the last item. `isEmpty`
    // counts the channels before collapsing hides "a".
    const section = categorySections([category('custom', ['a', 'b'], true)], [], 'b').at(-1);
    expect(section).toMatchObject({
        title: {text: 'my custom'},
        data: ['b'],
        category: {collapsed: true, isEmpty: false},
    });
    // The current channel "b" is not in this category, so nothing of it stays visible.
    expect(categorySections([category('custom', ['a'], true)], [], 'b').at(-1)).toMatchObject({data: []});
});

test.each([
    [{canJoinPublic: true, canCreatePrivate: true}, ['browse', 'private', 'conversation']],
    [{canJoinPublic: false, canCreatePrivate: false}, [undefined, undefined, 'conversation']],
])('legacy sections offer the actions that the permissions %j allow', (permissions, additions) => {
    // Only the type and the permissions decide the action, so names and items can stay empty.
    const sections = (['public', 'private', 'direct'] as const).map(
        (type): SidebarSection => ({type, name: '', items: []}),
    );
    expect(legacySections(sections, permissions).map(({addAction}) => addAction)).toEqual(additions);
});
