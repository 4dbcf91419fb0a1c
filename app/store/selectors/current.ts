import type {ChannelMemberRecord} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import type {GlobalState} from '@/store/state';

/*
 * Selectors read the store. Their first argument is the state. Functions named `make…` create a selector with its own
 * cache, for components that are rendered many times. Start here: most selectors use those in this file. An id is empty
 * if there is no current user, team or channel.
 */

export const getCurrentUserId = (state: GlobalState): string => state.entities.users.currentUserId;

/** The loaded users by id. */
export const getUsers = (state: GlobalState) => state.entities.users.profiles;

export const getCurrentUser = (state: GlobalState): UserRecord | undefined =>
    getUsers(state).get(getCurrentUserId(state));

export const getCurrentTeamId = (state: GlobalState): string => state.entities.teams.currentTeamId;

export const getCurrentChannelId = (state: GlobalState): string => state.entities.channels.currentChannelId;

/** The user's memberships by channel id. */
export const getMyChannelMemberships = (state: GlobalState) => state.entities.channels.myMembers;

export const getMyCurrentChannelMembership = (state: GlobalState): ChannelMemberRecord | null =>
    getMyChannelMemberships(state)[getCurrentChannelId(state)] ?? null;
