import type {MessageId} from '@/i18n/messages';
import type {ClientConfig} from '@/model/server';
import type {UserRecord} from '@/model/users/types';

export const PROFILE_FIELDS = ['first_name', 'last_name', 'username', 'email', 'nickname', 'position'] as const;

export type ProfileField = (typeof PROFILE_FIELDS)[number];

interface FieldRules {
    label: MessageId;
    autoComplete: string;
    isOptional?: boolean;
    maxLength?: number;
}

export const PROFILE_RULES: Record<ProfileField, FieldRules> = {
    first_name: {label: 'user.settings.general.firstName', autoComplete: 'given-name'},
    last_name: {label: 'user.settings.general.lastName', autoComplete: 'family-name'},
    username: {label: 'user.settings.general.username', autoComplete: 'username', maxLength: 22},
    email: {label: 'user.settings.general.email', autoComplete: 'email'},
    nickname: {label: 'user.settings.general.nickname', autoComplete: 'nickname', isOptional: true, maxLength: 22},
    position: {
        label: 'user.settings.general.position',
        autoComplete: 'organization-title',
        isOptional: true,
        maxLength: 128,
    },
};

/** Login providers that always supply the first and last name. */
const NAMING_PROVIDERS = ['gitlab', 'google', 'office365'];

/**
 * The server's settings with which a login provider controls a field, without their prefix. For example,
 * `LdapNicknameAttributeSet` locks the nickname of LDAP users.
 */
const LOCK_SETTINGS: Partial<Record<ProfileField, string>> = {
    first_name: 'FirstNameAttributeSet',
    last_name: 'LastNameAttributeSet',
    nickname: 'NicknameAttributeSet',
    position: 'PositionAttributeSet',
};

const SETTING_PREFIXES: Partial<Record<string, string>> = {ldap: 'Ldap', saml: 'Saml'};

/** Whether a field is read-only. Email always is, other fields are if the login provider controls them. */
export function isFieldLocked(field: ProfileField, provider: string, config: ClientConfig): boolean {
    if (field === 'email') {
        return true;
    }
    if (field === 'username') {
        return provider !== '';
    }
    const isName = field === 'first_name' || field === 'last_name';
    const prefix = SETTING_PREFIXES[provider];
    return (
        (isName && NAMING_PROVIDERS.includes(provider)) ||
        (prefix !== undefined && config[`${prefix}${LOCK_SETTINGS[field]}`] === 'true')
    );
}

/** Whether the login provider controls the profile picture. The LDAP setting also applies to SAML. */
export const isPictureLocked = (provider: string, config: ClientConfig): boolean =>
    provider in SETTING_PREFIXES && config.LdapPictureAttributeSet === 'true';

const EMAIL_LOCK_REASONS: Partial<Record<string, MessageId>> = {
    '': 'user.settings.general.emailCantUpdate',
    gitlab: 'user.settings.general.emailGitlabCantUpdate',
    google: 'user.settings.general.emailGoogleCantUpdate',
    office365: 'user.settings.general.emailOffice365CantUpdate',
    ldap: 'user.settings.general.emailLdapCantUpdate',
    saml: 'user.settings.general.emailSamlCantUpdate',
};

/** Returns the message that explains why a field is read-only. Doesn't check whether it is. */
export const getLockReason = (field: ProfileField, provider: string): MessageId | undefined =>
    field === 'email' ? EMAIL_LOCK_REASONS[provider] : 'user.settings.general.field_handled_externally';

export const readFields = (user: UserRecord): Record<ProfileField, string> =>
    Object.fromEntries(PROFILE_FIELDS.map(field => [field, user[field] ?? ''])) as Record<ProfileField, string>;
