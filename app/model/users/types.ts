export interface UserRecord {
    id: string;
    username: string;
    first_name: string;
    last_name: string;
    nickname: string;
    email: string;
    position: string;
    /** Role names separated by single spaces. */
    roles: string;
    locale: string;
    is_bot?: boolean;
    bot_description?: string;
    /** Empty for an account that signs in with a password. */
    auth_service: string;
    create_at?: number;
    update_at: number;
    delete_at: number;
    last_picture_update?: number;
    /** Set for a user of another, connected server. */
    remote_id?: string;
    terms_of_service_id?: string;
    terms_of_service_create_at?: number;
    timezone?: UserTimezone;
    notify_props?: UserNotifyProps;
    props?: Record<string, string>;
}

export interface UserTimezone {
    /** "true" or "false" in server records, a boolean in screens. */
    useAutomaticTimezone: string | boolean;
    automaticTimezone: string;
    manualTimezone: string;
}

export interface UserNotifyProps {
    /** Additional words that mention the user, separated by commas. */
    mention_keys?: string;
    /** "true" if the first name mentions the user. */
    first_name?: string;
    /** "true" if "@channel", "@all" and "@here" mention the user. */
    channel?: string;
    /**
     * Which replies notify the user: "any" in threads they take part in, "root" in threads they started, or "never".
     */
    comments?: string;
    desktop?: string;
    desktop_sound?: string;
    email?: string;
    email_threads?: string;
    push?: string;
    /** When the user gets push notifications: "online" for always, "away" while away or offline, or "offline". */
    push_status?: string;
    push_threads?: string;
    auto_responder_active?: string;
    auto_responder_message?: string;
}

export interface UserCustomStatus {
    emoji: string;
    text: string;
    duration: string;
    /** An ISO-8601 time. */
    expires_at?: string;
}

export interface UserStatusRecord {
    user_id: string;
    status: string;
    /** Whether the user has chosen the status. */
    manual?: boolean;
    last_activity_at?: number;
    dnd_end_time?: number;
}

export interface SessionRecord {
    id: string;
    user_id: string;
    create_at: number;
    expires_at: number;
    last_activity_at?: number;
    device_id?: string;
    roles?: string;
    is_oauth?: boolean;
    props?: Record<string, string>;
}

/** A personal access token. Only the answer that creates it carries `token`, the secret itself. */
export interface UserAccessTokenRecord {
    id: string;
    is_active: boolean;
    description?: string;
    user_id?: string;
    token?: string;
}

/** A word that mentions the user in a message. */
export interface MentionKey {
    key: string;
    caseSensitive?: boolean;
}

export interface TermsOfServiceRecord {
    id: string;
    create_at: number;
    user_id: string;
    text: string;
}

export interface TermsOfServiceStatus {
    user_id: string;
    terms_of_service_id: string;
    terms_of_service_create_at: number;
}

export interface BotRecord {
    user_id: string;
    username?: string;
    display_name?: string;
    description?: string;
    owner_id?: string;
    delete_at?: number;
}
