import {General} from '@/store/constants/general';
import type {UserRecord} from '@/store/types/users';
import {rolesIncludePermission} from './users';

export const isInRole = (roles: string | undefined, role: string): boolean => rolesIncludePermission(roles ?? '', role);

export const isGuest = (user: UserRecord | null | undefined): boolean =>
    isInRole(user?.roles, General.SYSTEM_GUEST_ROLE);

/** The names of all the roles that some users or memberships have, each once. */
export const roleNamesOf = (holders: ReadonlyArray<{roles: string}>): string[] => [
    ...new Set(holders.flatMap(({roles}) => roles.split(' ').filter(Boolean))),
];
