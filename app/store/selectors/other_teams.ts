import {Permissions} from '@/model/roles/permissions';
import {sortTeamsWithLocale} from '@/model/teams/teams';
import type {TeamRecord} from '@/model/teams/types';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {haveISystemPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';
import {byId} from '@/utils/records';
import {getTeamMemberships, getTeams} from './teams';

/** Creates selectors for teams that the user is not in. Open and invite-only teams require different permissions. */
function selectOtherTeams(openPermission: string, privatePermission: string) {
    const getTeamsWithoutMe = createIdsSelector(
        [
            getTeams,
            getTeamMemberships,
            (state: GlobalState) => haveISystemPermission(state, {permission: openPermission}),
            (state: GlobalState) => haveISystemPermission(state, {permission: privatePermission}),
        ],
        (teams, memberships, includesOpen, includesPrivate): TeamRecord[] =>
            Object.values(teams).filter(
                team =>
                    !team.delete_at &&
                    !(team.id in memberships) &&
                    (team.allow_open_invite ? includesOpen : includesPrivate),
            ),
    );
    return {
        getAll: getTeamsWithoutMe,
        getIds: createIdsSelector([getTeamsWithoutMe], (teams): string[] => teams.map(byId)),
        getSorted: createSelector(
            [getTeamsWithoutMe, (_state: GlobalState, locale?: string) => locale],
            (teams, locale): TeamRecord[] => teams.toSorted(sortTeamsWithLocale(locale)),
        ),
    };
}

/** The loaded teams that the user is not in, but may see. */
export const {
    getAll: getListableTeams,
    getIds: getListableTeamIds,
    getSorted: getSortedListableTeams,
} = selectOtherTeams(Permissions.LIST_PUBLIC_TEAMS, Permissions.LIST_PRIVATE_TEAMS);

/** The loaded teams that the user is not in, but may join. */
export const {
    getAll: getJoinableTeams,
    getIds: getJoinableTeamIds,
    getSorted: getSortedJoinableTeams,
} = selectOtherTeams(Permissions.JOIN_PUBLIC_TEAMS, Permissions.JOIN_PRIVATE_TEAMS);
