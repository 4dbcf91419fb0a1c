/*
 * Builds the whole sample chat once and checks what its parts must achieve together: channel
 * types, post times, picture URLs, unread mentions and roles.
 */
import {expect, test} from 'vitest';
import {countTeamUnread} from '../chat/rules/channels/reading';
import {getUserByUsername} from '../chat/rules/users/users';
import {SAMPLE_LOGINS} from './people';
import {sampleChat} from './sample';

test('creates the sample conversations, with an unread mention in each team', async () => {
    const chat = await sampleChat({siteUrl: '', localUrl: 'http://localhost:8066'});
    const {channels, teams, teamMembers, posts} = chat.db;
    expect(new Set([...channels.values()].map(({type}) => type))).toEqual(new Set(['O', 'P', 'D', 'G']));
    // Clients send an empty text for a header that was never set. It must not count as a change.
    expect([...channels.values()].filter(({header}) => typeof header !== 'string')).toEqual([]);
    // No post may lie in the future of the chat's own clock.
    expect(Math.max(...[...posts.values()].map(post => post.create_at))).toBeLessThanOrEqual(chat.clock());

    // The pattern needs at least one character, so empty thumbnails are skipped. Exactly one may
    // remain, and it must be absolute.
    const thumbnails = JSON.stringify([...posts.values()]).match(/(?<="thumb_url":")[^"]+/g);
    expect(thumbnails).toEqual([expect.stringMatching('^http://localhost:8066/api/')]);

    const maya = getUserByUsername(chat, 'maya');
    const own = [...teams.keys()].filter(id => teamMembers.get(id)?.has(maya.id));
    // Without this count, the loop would pass even if maya had no teams.
    expect(own).toHaveLength(4);
    for (const id of own) {
        expect(countTeamUnread(chat, maya, id).mention_count).toBeGreaterThan(0);
    }
    // The roles follow the order of `SAMPLE_LOGINS`.
    expect(SAMPLE_LOGINS.map(({username}) => getUserByUsername(chat, username).roles)).toEqual([
        'system_user',
        'system_user system_admin',
        'system_guest',
    ]);
});
