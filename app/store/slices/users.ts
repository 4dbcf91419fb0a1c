import type {ClientConfig} from '@/model/server';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord, TeamUnreadRecord} from '@/model/teams/types';
import type {
    SessionRecord,
    TermsOfServiceStatus,
    UserAccessTokenRecord,
    UserRecord,
    UserStatusRecord,
} from '@/model/users/types';
import type {UsersState} from '@/store/state';
import {type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import type {ById} from '@/utils/records';
import {byId, drop, keep, merge, patch, putAll, sameContent} from '@/utils/records';
import {addToSet, removeFromSet} from '@/utils/sets';
import {combineReducers, type NoData, slice} from '../slice';
import {profilesInChannel, profilesInTeam, profilesNotInChannel, profilesNotInTeam} from './users/profile_sets';

/** The signed-in user's data, loaded in one go after signing in and at each start. */
export interface LoginData {
    url: string;
    user?: UserRecord;
    config?: ClientConfig;
    preferences?: PreferenceRecord[];
    teams?: TeamRecord[];
    teamMembers?: TeamMemberRecord[];
    teamUnreads?: TeamUnreadRecord[];
}

/** Members of a channel and, if they were loaded as well, their statuses. */
export interface ChannelProfiles {
    channelId: string;
    users: UserRecord[];
    statuses?: UserStatusRecord[];
}

type Profiles = Record<string, UserRecord>;

type UserIn = {data: {id: string; user_id: string}};

type UsersIn = {id: string; data?: UserRecord[]};

type ProfilesIn = {id: string; data: Profiles};

export interface UserTypes {
    RECEIVED_ME: {data: UserRecord};
    RECEIVED_TERMS_OF_SERVICE_STATUS: {data: TermsOfServiceStatus};
    RECEIVED_PROFILE: {data: UserRecord};
    RECEIVED_PROFILES: {data: Profiles};
    RECEIVED_PROFILES_LIST: {data: UserRecord[]};
    RECEIVED_PROFILE_IN_TEAM: UserIn;
    RECEIVED_PROFILES_LIST_IN_TEAM: UsersIn;
    RECEIVED_PROFILE_NOT_IN_TEAM: UserIn;
    RECEIVED_PROFILES_LIST_NOT_IN_TEAM: UsersIn;
    RECEIVED_PROFILES_LIST_IN_CHANNEL: UsersIn;
    RECEIVED_PROFILE_IN_CHANNEL: UserIn;
    RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL: UsersIn;
    RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL_AND_REPLACE: UsersIn;
    RECEIVED_PROFILE_NOT_IN_CHANNEL: UserIn;
    RECEIVED_SESSIONS: {data: SessionRecord[]};
    RECEIVED_STATUS: {data: UserStatusRecord};
    RECEIVED_STATUSES: {data: UserStatusRecord[]};
    /** The server hides the user from now on. Removes everything that is stored about them. */
    PROFILE_NO_LONGER_VISIBLE: {data: {user_id: string}};
    LOGIN: {data: LoginData};
    RECEIVED_BATCHED_PROFILES_IN_CHANNEL: {data?: Array<{data: ChannelProfiles}>};

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_PROFILES_IN_TEAM: ProfilesIn;
    RECEIVED_PROFILES_LIST_NOT_IN_TEAM_AND_REPLACE: UsersIn;
    RECEIVED_PROFILE_WITHOUT_TEAM: {data: Record<string, string>};
    RECEIVED_PROFILES_LIST_WITHOUT_TEAM: {data: UserRecord[]};
    RECEIVED_PROFILES_IN_CHANNEL: ProfilesIn;
    RECEIVED_PROFILES_NOT_IN_CHANNEL: ProfilesIn;
    RECEIVED_REVOKED_SESSION: {sessionId: string};
    REVOKE_ALL_USER_SESSIONS_SUCCESS: {data: {isCurrentUser: boolean}};
    REVOKE_SESSIONS_FOR_ALL_USERS_SUCCESS: NoData;
    RECEIVED_MY_USER_ACCESS_TOKEN: {data: UserAccessTokenRecord};
    RECEIVED_MY_USER_ACCESS_TOKENS: {data: UserAccessTokenRecord[]};
    /** These three carry the token's id. */
    REVOKED_USER_ACCESS_TOKEN: {data: string};
    ENABLED_USER_ACCESS_TOKEN: {data: string};
    DISABLED_USER_ACCESS_TOKEN: {data: string};
    CLEAR_MY_USER_ACCESS_TOKENS: NoData;
}

/** Skips records older than the stored ones: a response may be out of date when it arrives. */
const storeUsers = (profiles: ImmutableMap<UserRecord>, users: readonly UserRecord[]): ImmutableMap<UserRecord> =>
    profiles.withMutations(next => {
        for (const user of users) {
            const stored = next.get(user.id);
            const isOutdated = stored !== undefined && stored.update_at > user.update_at;
            if (!isOutdated && !sameContent(stored, user)) {
                next.set(user.id, user);
            }
        }
    });

/** Keeps the stored terms-of-service fields unless the response has newer ones. Most responses leave them out. */
function storeUser(profiles: ImmutableMap<UserRecord>, {data}: {data: UserRecord}): ImmutableMap<UserRecord> {
    const {terms_of_service_id, terms_of_service_create_at = 0} = profiles.get(data.id) ?? {};
    if (!terms_of_service_id || (data.terms_of_service_create_at ?? 0) > terms_of_service_create_at) {
        return storeUsers(profiles, [data]);
    }
    return storeUsers(profiles, [{...data, terms_of_service_id, terms_of_service_create_at}]);
}

const storeStatuses = (statuses: ImmutableMap<string>, records: readonly UserStatusRecord[]): ImmutableMap<string> =>
    statuses.withMutations(next => {
        for (const {user_id, status} of records) {
            next.set(user_id, status);
        }
    });

type Manual = ImmutableMap<boolean | undefined>;

/** Removes the flag for records without one, as in websocket events. */
const storeManual = (manual: Manual, records: readonly UserStatusRecord[]): Manual =>
    manual.withMutations(next => {
        for (const record of records) {
            if (record.manual === undefined) {
                next.delete(record.user_id);
            } else {
                next.set(record.user_id, record.manual);
            }
        }
    });

export const users = combineReducers<UsersState>({
    currentUserId: slice('', {
        RECEIVED_ME: (_, {data}) => data.id,
        LOGIN: (id, {data}) => data.user?.id ?? id,
    }),
    mySessions: slice<SessionRecord[]>([], {
        RECEIVED_SESSIONS: (_, {data}) => data,
        RECEIVED_REVOKED_SESSION: (sessions, {sessionId}) => keep(sessions, ({id}) => id !== sessionId),
        REVOKE_ALL_USER_SESSIONS_SUCCESS: (sessions, {data}) => (data.isCurrentUser ? [] : sessions),
        REVOKE_SESSIONS_FOR_ALL_USERS_SUCCESS: () => [],
    }),
    myUserAccessTokens: slice<ById<UserAccessTokenRecord>>(
        {},
        {
            RECEIVED_MY_USER_ACCESS_TOKEN: (tokens, {data}) => putAll(tokens, [data], byId),
            RECEIVED_MY_USER_ACCESS_TOKENS: (tokens, {data}) => putAll(tokens, data, byId),
            REVOKED_USER_ACCESS_TOKEN: (tokens, {data}) => drop(tokens, data),
            ENABLED_USER_ACCESS_TOKEN: (tokens, {data}) => patch(tokens, data, {is_active: true}),
            DISABLED_USER_ACCESS_TOKEN: (tokens, {data}) => patch(tokens, data, {is_active: false}),
            CLEAR_MY_USER_ACCESS_TOKENS: () => ({}),
        },
    ),
    profiles: slice<ImmutableMap<UserRecord>>(immutableMap(), {
        RECEIVED_ME: storeUser,
        RECEIVED_PROFILE: storeUser,
        RECEIVED_PROFILES_LIST: (profiles, {data}) => storeUsers(profiles, data),
        RECEIVED_PROFILES: (profiles, {data}) => storeUsers(profiles, Object.values(data)),
        LOGIN: (profiles, {data}) => (data.user ? storeUser(profiles, {data: data.user}) : profiles),
        // A user may be in several channels; the first record wins.
        RECEIVED_BATCHED_PROFILES_IN_CHANNEL: (profiles, {data = []}) =>
            storeUsers(profiles, data.flatMap(channel => channel.data.users).reverse()),
        RECEIVED_TERMS_OF_SERVICE_STATUS: (profiles, {data: {user_id, ...accepted}}) => {
            const user = profiles.get(user_id);
            return user ? profiles.set(user_id, merge(user, accepted)) : profiles;
        },
        PROFILE_NO_LONGER_VISIBLE: (profiles, {data}) => profiles.delete(data.user_id),
    }),
    profilesInTeam,
    profilesNotInTeam,
    profilesWithoutTeam: slice<Set<string>>(new Set(), {
        RECEIVED_PROFILE_WITHOUT_TEAM: (ids, {data}) => addToSet(ids, Object.values(data)),
        RECEIVED_PROFILES_LIST_WITHOUT_TEAM: (ids, {data}) => addToSet(ids, data.map(byId)),
        RECEIVED_PROFILE_IN_TEAM: (ids, {data}) => removeFromSet(ids, [data.user_id]),
        PROFILE_NO_LONGER_VISIBLE: (ids, {data}) => removeFromSet(ids, [data.user_id]),
    }),
    profilesInChannel,
    profilesNotInChannel,
    statuses: slice<ImmutableMap<string>>(immutableMap(), {
        RECEIVED_STATUS: (statuses, {data}) => storeStatuses(statuses, [data]),
        RECEIVED_STATUSES: (statuses, {data}) => storeStatuses(statuses, data),
        RECEIVED_BATCHED_PROFILES_IN_CHANNEL: (statuses, {data = []}) =>
            storeStatuses(statuses, data.flatMap(channel => channel.data.statuses ?? []).reverse()),
        PROFILE_NO_LONGER_VISIBLE: (statuses, {data}) => statuses.delete(data.user_id),
    }),
    isManualStatus: slice<Manual>(immutableMap(), {
        RECEIVED_STATUS: (manual, {data}) => storeManual(manual, [data]),
        RECEIVED_STATUSES: (manual, {data}) => storeManual(manual, data),
        PROFILE_NO_LONGER_VISIBLE: (manual, {data}) => manual.delete(data.user_id),
    }),
});
