import {weakMapMemoize} from 'reselect';
import {General} from '@/model/general';
import {foldName} from '@/utils/fold_case';
import type {ImmutableMap, Lookup} from '@/utils/immutable_map';
import {localizeMessage} from '@/utils/localize';
import type {UserRecord} from './types';

type Name = Pick<UserRecord, 'username' | 'first_name' | 'last_name' | 'nickname'>;

export const getFullName = (user: Pick<Name, 'first_name' | 'last_name'>): string =>
    [user.first_name, user.last_name].filter(Boolean).join(' ');

/** People would not see who has written a message if the name had none. U+2800 is an empty Braille pattern. */
const VISIBLE_CHARACTER = /[^\s\p{Default_Ignorable_Code_Point}\u2800]/u;

/**
 * Returns a user's name in the format of the setting `teammateNameDisplay`. An unknown user is called "Someone", or has
 * an empty name without `useFallback`.
 */
export function displayUsername(
    user: Name | null | undefined,
    teammateNameDisplay?: string,
    useFallback = true,
): string {
    if (!user) {
        return useFallback ? localizeMessage('channel_loader.someone', 'Someone') : '';
    }
    const {SHOW_NICKNAME_FULLNAME, SHOW_FULLNAME} = General.TEAMMATE_NAME_DISPLAY;
    let name = '';
    if (teammateNameDisplay === SHOW_NICKNAME_FULLNAME) {
        name = user.nickname || getFullName(user);
    } else if (teammateNameDisplay === SHOW_FULLNAME) {
        name = getFullName(user);
    }
    return VISIBLE_CHARACTER.test(name) ? name : user.username;
}

/** Whether a role is among the `roles` of a user or member, a text of names separated by spaces. */
export const rolesIncludePermission = (roles: string, name: string): boolean => roles.split(' ').includes(name);

const hasRole = (name: string) => (roles: string) => rolesIncludePermission(roles, name);

/* These functions take the `roles` of a user or member, too. */
export const isSystemAdmin = hasRole(General.SYSTEM_ADMIN_ROLE);
export const isTeamAdmin = hasRole(General.TEAM_ADMIN_ROLE);
export const isGuest = hasRole(General.SYSTEM_GUEST_ROLE);

/** Whether the roles include that of a system or team administrator. */
export const isAdmin = (roles: string): boolean => isSystemAdmin(roles) || isTeamAdmin(roles);

/** Whether the user belongs to another server, and takes part in the channels that are shared with it. */
export const isShared = (user: UserRecord): boolean => Boolean(user.remote_id);

export const sortByUsername = (a: UserRecord, b: UserRecord): number => a.username.localeCompare(b.username);

/**
 * The texts that a search can match: "a.b" split at "." gives "a.b", ".b" and "b". A space is not part of a word, so "a
 * b" split at " " gives "a b" and "b".
 */
export function getSuggestionsSplitBy(term: string, separator: string): string[] {
    const pieces = term.split(separator);
    const tails = pieces.map((_piece, index) => pieces.slice(index).join(separator));
    return separator === ' ' ? tails : tails.flatMap((tail, index) => (index ? [separator + tail, tail] : [tail]));
}

export const getSuggestionsSplitByMultiple = (term: string, separators: readonly string[]): string[] => [
    ...new Set(separators.flatMap(separator => getSuggestionsSplitBy(term, separator))),
];

const searchTexts = new WeakMap<UserRecord, string[]>();

/** The texts that a search matches, folded. Cached by record, as a list is searched again at each keystroke. */
function searchTextsOf(user: UserRecord): string[] {
    let texts = searchTexts.get(user);
    if (!texts) {
        texts = [
            ...getSuggestionsSplitByMultiple(user.username, General.AUTOCOMPLETE_SPLIT_CHARACTERS),
            user.first_name,
            user.last_name,
            getFullName(user),
            user.nickname,
            user.email,
            user.email?.split('@')[1],
        ].flatMap(text => (text ? [foldName(text)] : []));
        searchTexts.set(user, texts);
    }
    return texts;
}

/** Finds users by the beginning of a name, of a part of the username, or of the email address or its domain. */
export function filterProfilesMatchingTerm(
    users: ReadonlyArray<UserRecord | null | undefined>,
    term: string,
): UserRecord[] {
    const wanted = foldName(term).replace(/^@/, '');
    return users.filter(
        (user): user is UserRecord =>
            Boolean(user) && searchTextsOf(user as UserRecord).some(text => text.startsWith(wanted)),
    );
}

/** Names come from user input, so the index has no prototype: "constructor" must not be found in it. */
export const indexBy = (field: 'username' | 'email') =>
    weakMapMemoize((users: ImmutableMap<UserRecord>): Record<string, UserRecord> => {
        const index = Object.create(null);
        for (const user of users.values()) {
            index[user[field]] = user;
        }
        return index;
    });

export const indexByUsername = indexBy('username');

/** Returns the ids of the users whose profiles are not loaded. */
export const getMissingUserIds = (profiles: Lookup<UserRecord>, userIds: readonly string[]): string[] =>
    userIds.filter(id => !profiles.get(id));
