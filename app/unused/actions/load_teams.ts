/*
 * Loads teams and team memberships from the server and stores them. Whole lists go through
 * `bindClientFunc`, which is given the call and the types of the actions to dispatch. A single
 * membership is requested step by step instead, because the profile and status of its user may
 * have to be loaded along with it.
 */
import {type AsyncAction, bindClientFunc, callServer} from '@/actions/server_call';
import {storeTeam} from '@/actions/teams/load_teams';
import {getProfilesByIds} from '@/actions/users/profiles';
import {getStatusesByIds} from '@/actions/users/statuses';
import {General} from '@/model/general';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';

export const getTeamsForUser = (userId: string) =>
    bindClientFunc<TeamRecord[]>({
        clientFunc: client => client.getTeamsForUser(userId),
        onRequest: 'GET_TEAMS_REQUEST',
        onSuccess: ['RECEIVED_TEAMS_LIST', 'GET_TEAMS_SUCCESS'],
        onFailure: 'GET_TEAMS_FAILURE',
    });

export const getTeamMembers = (teamId: string, page = 0, perPage: number = General.TEAMS_CHUNK_SIZE) =>
    bindClientFunc<TeamMemberRecord[]>({
        clientFunc: client => client.getTeamMembers(teamId, page, perPage),
        onSuccess: 'RECEIVED_MEMBERS_IN_TEAM',
    });

/** Loads a user's membership in a team. Also loads the user's profile and status if they are not stored. */
export const getTeamMember =
    (teamId: string, userId: string): AsyncAction<TeamMemberRecord> =>
    async (dispatch, getState) => {
        // Both checks below use this one snapshot, taken before any request, so they tell what was
        // stored when the call began.
        const state = getState();
        // Not awaited yet, so that the requests for the profile and the status can start while
        // this one is running.
        const request = dispatch(callServer(client => client.getTeamMember(teamId, userId)));
        if (userId !== getCurrentUserId(state)) {
            if (!getUser(state, userId)) {
                dispatch(getProfilesByIds([userId]));
            }
            if (!getStatusForUserId(state, userId)) {
                dispatch(getStatusesByIds([userId]));
            }
        }
        // Only the membership is awaited. The profile and the status may still be on their way
        // when the caller gets the result.
        const result = await request;
        if (result.data) {
            // The action carries a list, as in `getTeamMembers`, so the single member is wrapped
            // in one.
            dispatch({type: 'RECEIVED_MEMBERS_IN_TEAM', data: [result.data]});
        }
        return result;
    };

export const getTeam = (teamId: string) => storeTeam('RECEIVED_TEAM', client => client.getTeam(teamId));
