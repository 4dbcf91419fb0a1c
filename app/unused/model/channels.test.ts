import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {channel, member} from '../../../test/support/channels';
import {sortChannelsByDisplayNameAndMuted, sortChannelsByRecency} from './channels';

const channels = [channel('muted', 'O', {last_post_at: 9}), channel('plain'), channel('busy', 'O', {last_post_at: 2})];

it('compares muted channels and recent activity', () => {
    const memberships = {muted: member('muted', 0, 0, {notify_props: {mark_unread: 'mention'}})};
    const byName = channels.toSorted((a, b) => sortChannelsByDisplayNameAndMuted('en', memberships, a, b));
    expect(byName.map(({id}) => id)).toEqual(['busy', 'plain', 'muted']);
    // Newer than the channel record.
    const lastPosts = {plain: {create_at: 5} as PostRecord};
    const byRecency = channels.toSorted((a, b) => sortChannelsByRecency(lastPosts, a, b));
    expect(byRecency.map(({id}) => id)).toEqual(['muted', 'plain', 'busy']);
});
