/*
 * Checks which mentions in a message count, given code and neighboring characters, and what is
 * reported about the mentioned groups.
 */
import {expect, it} from 'vitest';
import {
    groupsMentionedInText,
    mapGroupMentions,
    textContainsAtAllAtChannel,
    textContainsAtHere,
} from './group_mentions';

it.each([
    ['@ALL look', true],
    ['_@channel_ look', true],
    ['Look, @channel.', true],
    ['@channel-', true],
    ['@channels', false],
    ['@channel_x', false],
    ['@channel.team', false],
    ['a@channel', false],
    ['a_@channel', false],
    ['`@all`', false],
    ['``a ` @all``', false],
    ['`@all``', true],
    ['```sh\n@all\n```\nSo', false],
    ['~~~\n@all\n~~~', false],
    ['~~~\n@all', true],
    ['`a` @all `b`', true],
])('%j notifies the channel: %s', (text, notifies) => {
    expect(textContainsAtAllAtChannel(text)).toBe(notifies);
    expect(textContainsAtHere(text.replace(/@(all|channel)/i, '@here'))).toBe(notifies);
});

it('handles a text full of backticks quickly', () => {
    // The backticks strain the pairing of runs, and the underscores the look-behind before "@".
    const text = `${'`'.repeat(8000)}${' ` ``'.repeat(2000)}${'_'.repeat(8000)}@all`;
    const before = performance.now();
    textContainsAtAllAtChannel(text);
    expect(performance.now() - before).toBeLessThan(1000);
});

const group = (name: string) => ({id: name, name, display_name: name});
const groups = new Map(['dev', 'dev-ops', 'c++'].map(name => [`@${name}`, group(name)]));

it('finds each group once, by its full name', () => {
    const names = (text: string) => groupsMentionedInText(groups, text).map(({name}) => name);
    expect(names('@dev-ops, @Dev and @dev, `@c++`')).toEqual(['dev-ops', 'dev']);
    expect(names('@c++ and @developers')).toEqual(['c++']);
});

it('counts the members of the largest group, unless it is small', () => {
    const count = (id: string, members: number, zones: number) => ({
        [id]: {group_id: id, channel_member_count: members, channel_member_timezones_count: zones},
    });
    // The two largest groups tie at 20 members. The earlier one wins, hence 2 time zones and not
    // 7.
    const counts = {...count('dev', 3, 1), ...count('dev-ops', 20, 2), ...count('c++', 20, 7)};
    expect(mapGroupMentions(counts, [...groups.values()])).toEqual({
        groupMentionsSet: new Set(['@dev', '@dev-ops', '@c++']),
        memberNotifyCount: 20,
        channelTimezoneCount: 2,
    });
    expect(mapGroupMentions(counts, [group('dev')]).memberNotifyCount).toBe(0);
});
