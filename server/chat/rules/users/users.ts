import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import type {Chat} from '../../chat';
import type {StoredFile, UserRow} from '../../db';
import {ApiError, notFound} from '../../errors';
import {hasPermission} from '../permissions';
import {setStatus} from './statuses';

const DEFAULT_NOTIFY_PROPS: UserRecord['notify_props'] = {
    channel: 'true',
    comments: 'never',
    desktop: 'mention',
    desktop_sound: 'true',
    email: 'true',
    first_name: 'false',
    mention_keys: '',
    push: 'mention',
    push_status: 'away',
    push_threads: 'all',
    email_threads: 'all',
    auto_responder_active: 'false',
    auto_responder_message: '',
};

/** The fields that users may change in their own account. */
export type UserPatch = Partial<
    Pick<
        UserRow,
        | 'username'
        | 'email'
        | 'first_name'
        | 'last_name'
        | 'nickname'
        | 'position'
        | 'locale'
        | 'timezone'
        | 'notify_props'
    >
>;

export type NewUser = UserPatch & Pick<UserRow, 'username' | 'password'> & Partial<UserRow>;

/** Stores a new user, without an event. Throws if the username or e-mail address is invalid or taken. */
export function createUser(chat: Chat, {username, ...given}: NewUser): UserRow {
    const now = chat.now();
    const name = username.toLowerCase();
    assertValidName(chat, '', 'username', name);
    assertValidName(chat, '', 'email', given.email);
    const user: UserRow = {
        id: chat.newId(),
        email: `${name}@example.org`,
        first_name: '',
        last_name: '',
        nickname: '',
        position: '',
        roles: 'system_user',
        locale: 'en',
        auth_service: '',
        create_at: now,
        update_at: now,
        delete_at: 0,
        props: {},
        timezone: {useAutomaticTimezone: 'true', automaticTimezone: '', manualTimezone: ''},
        ...given,
        username: name,
        notify_props: {...DEFAULT_NOTIFY_PROPS, mention_keys: `${name},@${name}`, ...given.notify_props},
    };
    chat.db.users.set(user.id, user);
    return user;
}

export function getUser(chat: Chat, id: string): UserRow {
    const user = chat.db.users.get(id);
    if (!user) {
        throw notFound('user');
    }
    return user;
}

/** Finds a user by username or e-mail address, in upper or lower case. */
export function findUser(chat: Chat, field: 'username' | 'email', value: string): UserRow | undefined {
    const wanted = value.toLowerCase();
    return [...chat.db.users.values()].find(user => user[field].toLowerCase() === wanted);
}

export function getUserByUsername(chat: Chat, username: string): UserRow {
    const user = findUser(chat, 'username', username);
    if (!user) {
        throw new ApiError(404, 'store.sql_user.get_by_username.app_error', `There is nobody called "${username}".`);
    }
    return user;
}

/**
 * Changes a user, and sends an event to all who may see that user. Throws if the username or e-mail address is invalid
 * or taken.
 */
export function updateUser(chat: Chat, user: UserRow, patch: Partial<UserRow>): void {
    assertValidName(chat, user.id, 'username', patch.username);
    assertValidName(chat, user.id, 'email', patch.email);
    Object.assign(user, patch, {update_at: chat.now()});
    chat.hub.publish('user_updated', {user: toPublicRecord(chat, user)}, {seen_user_id: user.id});
}

/** Applies a user's own changes. Switching the automatic reply on or off also changes the status. */
export function updateAccount(chat: Chat, user: UserRow, patch: UserPatch): void {
    const wasAway = user.notify_props?.auto_responder_active === 'true';
    updateUser(chat, user, patch);
    const isAway = user.notify_props?.auto_responder_active === 'true';
    if (isAway !== wasAway) {
        setStatus(chat, user.id, isAway ? General.OUT_OF_OFFICE : General.ONLINE);
    }
}

/** Sets the status that a user has chosen, and switches off the automatic reply unless the user is out of office. */
export function chooseStatus(chat: Chat, user: UserRow, status: string): void {
    const {notify_props: props} = user;
    if (status !== General.OUT_OF_OFFICE && props?.auto_responder_active === 'true') {
        updateUser(chat, user, {notify_props: {...props, auto_responder_active: 'false'}});
    }
    setStatus(chat, user.id, status);
}

/** Makes a user a guest, with the guest role in all of the user's teams and channels. */
export function demoteToGuest(chat: Chat, user: UserRow): void {
    const {teamMembers, channelMembers} = chat.db;
    updateUser(chat, user, {roles: General.SYSTEM_GUEST_ROLE});
    for (const [memberships, role] of [
        [teamMembers, General.TEAM_GUEST_ROLE],
        [channelMembers, General.CHANNEL_GUEST_ROLE],
    ] as const) {
        for (const members of memberships.values()) {
            const member = members.get(user.id);
            if (member) {
                Object.assign(member, {roles: role, scheme_user: false, scheme_admin: false});
            }
        }
    }
    chat.hub.publish('user_role_updated', {user_id: user.id, roles: user.roles}, {user_id: user.id});
}

export function setPicture(chat: Chat, user: UserRow, picture: StoredFile | undefined): void {
    updateUser(chat, user, {picture, last_picture_update: picture ? chat.now() : 0});
}

/** Usernames have only characters that can be part of a mention. */
const PATTERNS = {
    username: /^[a-z][a-z0-9._-]{2,21}$/,
    email: /^[^@\s]+@[^@\s]+$/,
} as const;

/** A mention of such a user would notify everybody. */
const RESERVED_USERNAMES: readonly string[] = General.SPECIAL_MENTIONS;

function assertValidName(chat: Chat, id: string, field: keyof typeof PATTERNS, value: string | undefined): void {
    if (value === undefined) {
        return;
    }
    if (!PATTERNS[field].test(value) || RESERVED_USERNAMES.includes(value)) {
        throw new ApiError(400, `model.user.is_valid.${field}.app_error`, `This ${field} cannot be used.`);
    }
    const holder = findUser(chat, field, value);
    if (holder && holder.id !== id) {
        throw new ApiError(400, `app.user.save.${field}_exists.app_error`, `This ${field} is already taken.`);
    }
}

/** Returns the user as it is sent to the user's own devices, without secrets. */
export function toOwnRecord({password, mfaToken, picture, ...user}: UserRow): UserRecord {
    return user;
}

/** Returns the user as it is sent to other users, without private fields and those that the configuration hides. */
export function toPublicRecord(chat: Chat, row: UserRow): UserRecord {
    const {notify_props, terms_of_service_id, terms_of_service_create_at, props, ...user} = toOwnRecord(row);
    const {config} = chat.db;
    return {
        ...user,
        props: props?.customStatus === undefined ? {} : {customStatus: props.customStatus},
        ...(config.ShowEmailAddress !== 'true' && {email: ''}),
        ...(config.ShowFullName !== 'true' && {first_name: '', last_name: ''}),
    };
}

/** Returns a function that converts users for a viewer. Administrators see all fields. */
export function createRecordMapper(chat: Chat, viewer: UserRow): (user: UserRow) => UserRecord {
    const seesAll = hasPermission(chat, viewer, 'manage_system');
    return user => (seesAll || user.id === viewer.id ? toOwnRecord(user) : toPublicRecord(chat, user));
}
