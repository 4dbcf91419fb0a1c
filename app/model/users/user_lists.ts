import {groupBy} from '@/utils/records';
import type {UserRecord} from './types';
import {filterProfilesMatchingTerm, sortByUsername} from './users';

interface UserSection {
    /** The first letter of the usernames, shown as the header. */
    id: string;
    data: UserRecord[];
}

/** Sorts users by username, and groups them by its first letter. */
export function createProfilesSections(users: readonly UserRecord[]): UserSection[] {
    const sections = groupBy(users.toSorted(sortByUsername), ({username}) => username.charAt(0).toUpperCase());
    return Array.from(sections, ([id, data]) => ({id, data}));
}

/** Finds users by a search term. Users whose username starts with it come first. */
export function findUsers(users: readonly UserRecord[], typed: string): UserRecord[] {
    const term = typed.trim();
    const found = filterProfilesMatchingTerm(users, term);
    const isUsernameMatch = ({username}: UserRecord) => username.startsWith(term);
    return [...found.filter(isUsernameMatch), ...found.filter(user => !isUsernameMatch(user))];
}
