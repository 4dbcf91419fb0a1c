/*
 * Checks that the signed-in user's role names come back as sets, grouped by system, team and
 * channel.
 */
import {expect, it} from 'vitest';
import type {TeamMemberRecord} from '@/model/teams/types';
import {member, signedIn} from '../../../test/support/channels';
import {getMyRoles} from './roles';

it("lists the user's roles on the server, in teams and in channels", () => {
    const state = signedIn([], [member('c')], {
        type: 'RECEIVED_MY_TEAM_MEMBERS',
        data: [{team_id: 't', roles: 'team_user team_admin'} as TeamMemberRecord],
    });
    // The team's two names arrive in one string, "team_user team_admin", and must come out as
    // separate entries.
    expect(getMyRoles(state)).toEqual({
        system: new Set(['system_user']),
        team: {t: new Set(['team_user', 'team_admin'])},
        channel: {c: new Set(['channel_user'])},
    });
});
