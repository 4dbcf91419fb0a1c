import type {MentionKey, UserRecord} from '@/model/users/types';
import {indexByUsername, isSystemAdmin} from '@/model/users/users';
import {lookUp} from '@/store/fields';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUser, getMyCurrentChannelMembership, getUsers} from '@/store/selectors/current';
import {createSelector, createShallowSelector} from '@/store/selectors/memoize/create';
import type {GlobalState} from '@/store/state';
import type {SetsById} from '@/utils/sets';

const DAY = 86_400_000;

export const getUser = (state: GlobalState, userId: string): UserRecord | undefined =>
    lookUp(state.entities.users, 'profiles', userId);

export const getUsersByUsername = (state: GlobalState): Record<string, UserRecord> => indexByUsername(getUsers(state));

export const getUserByUsername = (state: GlobalState, username: string): UserRecord | undefined =>
    getUsersByUsername(state)[username];

/** The names of those who are known, by their ids. */
export const makeGetUsernames = (userIds: readonly string[]) =>
    createSelector([getUsers], users =>
        Object.fromEntries(
            userIds.flatMap(id => {
                const username = users.get(id)?.username;
                return username ? [[id, username]] : [];
            }),
        ),
    );

export const getUserStatuses = (state: GlobalState) => state.entities.users.statuses;
export const getStatusForUserId = (state: GlobalState, userId: string): string | undefined =>
    lookUp(state.entities.users, 'statuses', userId);

export const getUserIdsInChannels = (state: GlobalState): SetsById => state.entities.users.profilesInChannel;
export const getUserIdsNotInChannels = (state: GlobalState): SetsById => state.entities.users.profilesNotInChannel;
export const getUserIdsInTeams = (state: GlobalState): SetsById => state.entities.users.profilesInTeam;

export const isCurrentUserSystemAdmin = (state: GlobalState): boolean =>
    isSystemAdmin(getCurrentUser(state)?.roles ?? '');

/** All that the user is in the current team, in the current channel and on the server. */
export const getCurrentUserRoles = (state: GlobalState): string =>
    [
        state.entities.teams.myMembers[getCurrentTeamId(state)]?.roles,
        getMyCurrentChannelMembership(state)?.roles,
        getCurrentUser(state)?.roles,
    ]
        .filter(Boolean)
        .join(' ');

/** The words that mention the signed-in user, groups left aside. A new status of the user leaves the list as it is. */
export const getCurrentUserMentionKeys = createShallowSelector(
    [
        (state: GlobalState) => getCurrentUser(state)?.notify_props,
        (state: GlobalState) => getCurrentUser(state)?.first_name,
        (state: GlobalState) => `@${getCurrentUser(state)?.username}`,
    ],
    (settings, firstName, ownName): MentionKey[] => {
        if (!settings) {
            return [];
        }
        const keys: MentionKey[] = settings.mention_keys ? settings.mention_keys.split(',').map(key => ({key})) : [];
        if (settings.first_name === 'true' && firstName) {
            keys.push({key: firstName, caseSensitive: true});
        }
        if (settings.channel === 'true') {
            keys.push({key: '@channel'}, {key: '@all'}, {key: '@here'});
        }
        return keys.some(({key}) => key === ownName) ? keys : [...keys, {key: ownName}];
    },
);

/** Looks at the clock only when the settings or the user change, so that it does not interrupt the user's work. */
export const shouldShowTermsOfService = createSelector([getConfig, getCurrentUser], (config, user): boolean => {
    if (!user || config.EnableCustomTermsOfService !== 'true') {
        return false;
    }
    const {terms_of_service_id, terms_of_service_create_at: acceptedAt = 0} = user;
    const period = Number.parseInt(config.CustomTermsOfServiceReAcceptancePeriod ?? '', 10) * DAY;
    return (
        config.CustomTermsOfServiceId !== terms_of_service_id || (acceptedAt > 0 && Date.now() - acceptedAt > period)
    );
});
