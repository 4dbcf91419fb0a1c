import {expect, test} from 'vitest';
import {countTeamUnread} from '../chat/rules/reading';
import {userNamed} from '../chat/rules/users';
import {SAMPLE_LOGINS} from './people';
import {sampleChat} from './sample';

test('the written conversations can be played, and leave something to read in every team', () => {
    const chat = sampleChat({siteUrl: 'http://localhost:8065'});
    const {channels, teams, posts} = chat.db;
    expect(new Set([...channels.values()].map(({type}) => type))).toEqual(new Set(['O', 'P', 'D', 'G']));
    expect(Math.max(...[...posts.values()].map(post => post.create_at))).toBeLessThanOrEqual(chat.clock());

    const maya = userNamed(chat, 'maya');
    for (const team of teams.values()) {
        expect(countTeamUnread(chat, maya, team.id).mention_count).toBeGreaterThan(0);
    }
    expect(SAMPLE_LOGINS.map(({username}) => userNamed(chat, username).roles)).toEqual([
        'system_user',
        'system_user system_admin',
        'system_guest',
    ]);
});
