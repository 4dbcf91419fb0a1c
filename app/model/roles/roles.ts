/*
 * Describes a role and reads the role names of users and memberships, which are held as one text
 * separated by spaces.
 */
import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import {rolesIncludePermission} from '@/model/users/users';

export interface RoleRecord {
    id: string;
    name: string;
    display_name?: string;
    permissions: string[];
}

/**
 * A user who isn't loaded is checked as one with no role names.
 */
export const isGuestUser = (user: UserRecord | null | undefined): boolean =>
    rolesIncludePermission(user?.roles ?? '', General.SYSTEM_GUEST_ROLE);

/** Collects the role names of users or memberships, without duplicates. */
export const getRoleNames = (holders: ReadonlyArray<{roles: string}>): string[] => [
    ...new Set(holders.flatMap(({roles}) => roles.split(' ').filter(Boolean))),
];
