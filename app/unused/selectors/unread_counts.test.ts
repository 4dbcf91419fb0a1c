/*
 * Checks both unread selectors against one state with an open channel, a direct channel and the
 * current channel.
 */
import {expect, it} from 'vitest';
import {channel, member, signedIn, user} from '../../../test/support/channels';
import {countCurrentChannelUnreadMessages, getUnreadsInCurrentTeam} from './unread_counts';

it('counts posts in direct channels as mentions, and leaves out the current channel, within a team', () => {
    const state = signedIn(
        [channel('current'), channel('open'), channel('ann', 'D', {name: 'ann__me'})],
        [member('current', 5, 5), member('ann', 3), member('open', 2, 1)],
        {type: 'SELECT_CHANNEL', data: 'current'},
        {type: 'RECEIVED_PROFILES_LIST', data: [user('ann')]},
    );
    // Two other channels have unread posts, so `messageCount` is 2. The 3 posts from ann count as
    // mentions and join the 1 mention in "open", which makes 4.
    expect(getUnreadsInCurrentTeam(state)).toEqual({messageCount: 2, mentionCount: 4});
    expect(countCurrentChannelUnreadMessages(state)).toBe(5);
});
