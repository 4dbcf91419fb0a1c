import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import {indexBy, rolesIncludePermission} from '@/model/users/users';
import {byId, putAll} from '@/utils/records';

const hasRole = (name: string) => (roles: string) => rolesIncludePermission(roles, name);

/* These functions take the `roles` of a user or member. */
export const isChannelAdmin = hasRole(General.CHANNEL_ADMIN_ROLE);
export const hasPostAllRole = hasRole(General.SYSTEM_POST_ALL_ROLE);
export const hasPostAllPublicRole = hasRole(General.SYSTEM_POST_ALL_PUBLIC_ROLE);
export const hasUserAccessTokenRole = hasRole(General.SYSTEM_USER_ACCESS_TOKEN_ROLE);

/** Removes a user's last entry from the list, which is changed in place and returned. */
export function removeUserFromList(userId: string, users: UserRecord[]): UserRecord[] {
    const index = users.findLastIndex(user => user.id === userId);
    if (index >= 0) {
        users.splice(index, 1);
    }
    return users;
}

export const indexByEmail = indexBy('email');

/** Indexes users by id. */
export const profileListToMap = (users: UserRecord[]): Record<string, UserRecord> => putAll({}, users, byId);

/** Another name of `profileListToMap`. */
export const generateUserProfilesById = profileListToMap;
