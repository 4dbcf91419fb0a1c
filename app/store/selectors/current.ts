import type {ChannelMemberRecord} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import type {GlobalState} from '@/store/state';

/* The signed-in user, and the current team and channel. Most other selectors depend on them. */

export const getCurrentUserId = (state: GlobalState): string => state.entities.users.currentUserId;

export const getUsers = (state: GlobalState) => state.entities.users.profiles;

export const getCurrentUser = (state: GlobalState): UserRecord | undefined =>
    getUsers(state).get(getCurrentUserId(state));

export const getCurrentTeamId = (state: GlobalState): string => state.entities.teams.currentTeamId;

export const getCurrentChannelId = (state: GlobalState): string => state.entities.channels.currentChannelId;

export const getMyChannelMemberships = (state: GlobalState) => state.entities.channels.myMembers;

export const getMyCurrentChannelMembership = (state: GlobalState): ChannelMemberRecord | null =>
    getMyChannelMemberships(state)[getCurrentChannelId(state)] ?? null;
