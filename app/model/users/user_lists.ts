import {groupBy} from '@/utils/records';
import type {UserRecord} from './types';
import {filterProfilesMatchingTerm, sortByUsername} from './users';

interface UserSection {
    /** Its header. */
    id: string;
    data: UserRecord[];
}

/** Users by the first letter of their names, as in an address book. */
export function createProfilesSections(users: readonly UserRecord[]): UserSection[] {
    const sections = groupBy(users.toSorted(sortByUsername), ({username}) => username.charAt(0).toUpperCase());
    return Array.from(sections, ([id, data]) => ({id, data}));
}

/** Those that match a term; who is called so comes before those with another name or an address that matches. */
export function findUsers(users: readonly UserRecord[], term: string): UserRecord[] {
    const found = filterProfilesMatchingTerm(users, term);
    const isCalledSo = ({username}: UserRecord) => username.startsWith(term);
    return [...found.filter(isCalledSo), ...found.filter(user => !isCalledSo(user))];
}
