import type {MessageId} from '@/i18n/messages';
import type {ClientConfig} from '@/model/server';
import type {UserRecord} from '@/model/users/types';

export const PROFILE_FIELDS = ['first_name', 'last_name', 'username', 'email', 'nickname', 'position'] as const;

export type ProfileField = (typeof PROFILE_FIELDS)[number];

interface FieldRules {
    label: MessageId;
    isOptional?: boolean;
    maxLength?: number;
}

export const PROFILE_RULES: Record<ProfileField, FieldRules> = {
    first_name: {label: 'user.settings.general.firstName'},
    last_name: {label: 'user.settings.general.lastName'},
    username: {label: 'user.settings.general.username', maxLength: 22},
    email: {label: 'user.settings.general.email'},
    nickname: {label: 'user.settings.general.nickname', isOptional: true, maxLength: 22},
    position: {label: 'user.settings.general.position', isOptional: true, maxLength: 128},
};

/** Providers that always know their users' names. */
const NAMING_PROVIDERS = ['gitlab', 'google', 'office365'];

/** The server's settings that leave a field to the login provider. */
const ATTRIBUTES: Partial<Record<ProfileField, string>> = {
    first_name: 'FirstNameAttributeSet',
    last_name: 'LastNameAttributeSet',
    nickname: 'NicknameAttributeSet',
    position: 'PositionAttributeSet',
};

const PREFIXES: Partial<Record<string, string>> = {ldap: 'Ldap', saml: 'Saml'};

/** Whether the user can't change a field here. */
export function isFieldLocked(field: ProfileField, provider: string, config: ClientConfig): boolean {
    if (field === 'email') {
        return true;
    }
    if (field === 'username') {
        return provider !== '';
    }
    const isName = field === 'first_name' || field === 'last_name';
    const prefix = PREFIXES[provider];
    return (
        (isName && NAMING_PROVIDERS.includes(provider)) ||
        (prefix !== undefined && config[`${prefix}${ATTRIBUTES[field]}`] === 'true')
    );
}

/** One setting serves both providers. */
export const isPictureLocked = (provider: string, config: ClientConfig): boolean =>
    provider in PREFIXES && config.LdapPictureAttributeSet === 'true';

const EMAIL_NOTES: Partial<Record<string, MessageId>> = {
    '': 'user.settings.general.emailCantUpdate',
    gitlab: 'user.settings.general.emailGitlabCantUpdate',
    google: 'user.settings.general.emailGoogleCantUpdate',
    office365: 'user.settings.general.emailOffice365CantUpdate',
    ldap: 'user.settings.general.emailLdapCantUpdate',
    saml: 'user.settings.general.emailSamlCantUpdate',
};

/** Why a field is locked. */
export const lockNote = (field: ProfileField, provider: string): MessageId | undefined =>
    field === 'email' ? EMAIL_NOTES[provider] : 'user.settings.general.field_handled_externally';

export const readFields = (user: UserRecord): Record<ProfileField, string> =>
    Object.fromEntries(PROFILE_FIELDS.map(field => [field, user[field] ?? ''])) as Record<ProfileField, string>;
