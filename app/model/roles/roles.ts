import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import {rolesIncludePermission} from '@/model/users/users';

export interface RoleRecord {
    id: string;
    name: string;
    display_name?: string;
    permissions: string[];
}

export const isInRole = (roles: string | undefined, role: string): boolean => rolesIncludePermission(roles ?? '', role);

export const isGuest = (user: UserRecord | null | undefined): boolean =>
    isInRole(user?.roles, General.SYSTEM_GUEST_ROLE);

/** The names of all the roles that some users or memberships have, each once. */
export const roleNamesOf = (holders: ReadonlyArray<{roles: string}>): string[] => [
    ...new Set(holders.flatMap(({roles}) => roles.split(' ').filter(Boolean))),
];
