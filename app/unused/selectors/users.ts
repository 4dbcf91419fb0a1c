import type {SessionRecord, UserRecord} from '@/model/users/types';
import {getCurrentChannelId, getUsers} from '@/store/selectors/current';
import {makeGetUsersTypingByChannelAndPost} from '@/store/selectors/typing';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {indexByEmail} from '@/unused/model/users';
import type {SetsById} from '@/utils/sets';

export const getUsersByEmail = (state: GlobalState): Record<string, UserRecord> => indexByEmail(getUsers(state));

export const getUserByEmail = (state: GlobalState, email: string): UserRecord | undefined =>
    getUsersByEmail(state)[email];

export const makeGetDisplayName = () => getDisplayName;

export const getIsManualStatusForUserId = (state: GlobalState, userId: string): boolean | undefined =>
    state.entities.users.isManualStatus.get(userId);

/** The signed-in user's sessions on all devices. Empty until `getSessions` has loaded them. */
export const getUserSessions = (state: GlobalState): SessionRecord[] => state.entities.users.mySessions;

/* The ids of users, as far as they are loaded. */

export const getUserIdsNotInTeams = (state: GlobalState): SetsById => state.entities.users.profilesNotInTeam;
export const getUserIdsWithoutTeam = (state: GlobalState): Set<string> => state.entities.users.profilesWithoutTeam;

const getUsersTypingInPlace = makeGetUsersTypingByChannelAndPost();

/** The names of the users who are typing in the open thread or, without one, in the current channel. */
export const getUsersTyping = (state: GlobalState): string[] =>
    getUsersTypingInPlace(state, {
        channelId: getCurrentChannelId(state),
        postId: state.entities.posts.selectedPostId,
    });
