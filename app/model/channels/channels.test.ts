/*
 * Checks that both users of a direct channel derive the same name and read the teammate from it,
 * and whether channel-wide mentions are ignored.
 */
import {expect, it} from 'vitest';
import {areChannelMentionsIgnored, getDirectChannelName, getUserIdFromChannelName} from './channels';

it('finds the teammate in the name of a direct channel', () => {
    expect(getDirectChannelName('me', 'ann')).toBe(getDirectChannelName('ann', 'me'));
    expect(['ann', 'zoe', 'me'].map(id => getUserIdFromChannelName('me', getDirectChannelName('me', id)))).toEqual([
        'ann',
        'zoe',
        'me',
    ]);
});

// Only an explicit "on" or "off" decides alone. "default" falls through to the user's value.
it.each([
    ['on', 'true', true],
    ['off', 'false', false],
    ['default', 'false', true],
    ['default', 'true', false],
    [undefined, undefined, false],
])("ignores mentions of the channel for its setting %s and the user's %s: %s", (ofChannel, ofUser, expected) => {
    expect(areChannelMentionsIgnored({ignore_channel_mentions: ofChannel}, {channel: ofUser})).toBe(expected);
});
