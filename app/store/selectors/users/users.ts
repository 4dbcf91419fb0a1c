import type {BotRecord, UserRecord} from '@/model/users/types';
import {displayUsername, indexByUsername, isSystemAdmin} from '@/model/users/users';
import {getConfig} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentTeamId, getCurrentUser, getMyCurrentChannelMembership, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {DAY_MS} from '@/utils/days';
import type {ById} from '@/utils/records';
import type {SetsById} from '@/utils/sets';

export const getUser = (state: GlobalState, userId: string): UserRecord | undefined => getUsers(state).get(userId);

export const getUsersByUsername = (state: GlobalState): Record<string, UserRecord> => indexByUsername(getUsers(state));

export const getUserByUsername = (state: GlobalState, username: string): UserRecord | undefined =>
    getUsersByUsername(state)[username];

/**
 * The user's name in the format that `getTeammateNameDisplaySetting` returns. An unknown user is called "Someone", or
 * has an empty name without `useFallback`. For the author of a post, use `getAuthorName`.
 */
export const getDisplayName = (state: GlobalState, userId: string, useFallback = true): string =>
    displayUsername(getUser(state, userId), getTeammateNameDisplaySetting(state), useFallback);

export const getUserStatuses = (state: GlobalState) => state.entities.users.statuses;
export const getStatusForUserId = (state: GlobalState, userId: string): string | undefined =>
    getUserStatuses(state).get(userId);

/** Bot accounts by their user ids. */
export const getBotAccounts = (state: GlobalState): ById<BotRecord> => state.entities.bots.accounts;

/* The ids of users by channel or team id. They are incomplete: only loaded users are included. */

export const getUserIdsInChannels = (state: GlobalState): SetsById => state.entities.users.profilesInChannel;
export const getUserIdsNotInChannels = (state: GlobalState): SetsById => state.entities.users.profilesNotInChannel;
export const getUserIdsInTeams = (state: GlobalState): SetsById => state.entities.users.profilesInTeam;

export const isCurrentUserSystemAdmin = (state: GlobalState): boolean =>
    isSystemAdmin(getCurrentUser(state)?.roles ?? '');

/** The user's roles in the current team, in the current channel and on the server, as one text. */
export const getCurrentUserRoles = (state: GlobalState): string =>
    [
        state.entities.teams.myMembers[getCurrentTeamId(state)]?.roles,
        getMyCurrentChannelMembership(state)?.roles,
        getCurrentUser(state)?.roles,
    ]
        .filter(Boolean)
        .join(' ');

/**
 * Whether the user has to accept the terms of service. The time is checked only when the settings or the user change,
 * so that the question does not interrupt the user's work.
 */
export const shouldShowTermsOfService = createSelector([getConfig, getCurrentUser], (config, user): boolean => {
    if (!user || config.EnableCustomTermsOfService !== 'true') {
        return false;
    }
    const {terms_of_service_id, terms_of_service_create_at: acceptedAt = 0} = user;
    const period = Number.parseInt(config.CustomTermsOfServiceReAcceptancePeriod ?? '', 10) * DAY_MS;
    return (
        config.CustomTermsOfServiceId !== terms_of_service_id || (acceptedAt > 0 && Date.now() - acceptedAt > period)
    );
});
