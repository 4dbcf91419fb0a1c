/*
 * Declares the shapes of assorted records and requests. They exist only for the compiler, so
 * nothing here checks a value at run time, and code that reads an optional or nullable field has
 * to handle its absence itself.
 */
import type {AppCallRecord} from './apps';

/** Setting name to text; flags are "true" or "false", feature flags are named "FeatureFlag…". */
export type ClientConfig = Record<string, string | undefined>;

export interface PreferenceRecord {
    user_id: string;
    category: string;
    name: string;
    /**
     * Text whatever the setting means, so a reader has to convert flags and numbers.
     */
    value: string;
}

export interface DataRetentionPolicies {
    /**
     * Holds a flag and a cutoff, whereas teams and channels list a duration for each id.
     */
    global?: {message_deletion_enabled: boolean; message_retention_cutoff: number};
    /** `post_duration` counts days. */
    teams?: Array<{team_id: string; post_duration: number}>;
    channels?: Array<{channel_id: string; post_duration: number}>;
}

export interface CommandRecord {
    /** Empty for the server's built-in commands. */
    id: string;
    trigger: string;
    team_id: string;
    display_name: string;
    description: string;
    auto_complete: boolean;
    auto_complete_desc: string;
    auto_complete_hint: string;
    icon_url?: string;
    autocomplete_icon_data?: string;
    /**
     * Must stay out of the device's storage, which the store's tests check.
     */
    token?: string;
}

export interface CommandSuggestion {
    /**
     * These keys are capitalized, unlike those of the other records; another spelling would read
     * undefined.
     */
    Complete: string;
    Suggestion: string;
    Hint: string;
    Description: string;
    IconData?: string;
}

export interface DialogElement {
    display_name: string;
    name: string;
    type: string;
    subtype?: string;
    default?: string | null;
    placeholder?: string;
    help_text?: string;
    optional?: boolean;
    min_length?: number;
    max_length?: number;
    data_source?: string;
    options?: Array<{text: string; value: string}> | null;
}

export interface InteractiveDialogRecord {
    trigger_id: string;
    url: string;
    dialog: {
        callback_id: string;
        title: string;
        introduction_text: string;
        icon_url: string;
        /**
         * Can be null as well as empty, so check it before iterating.
         */
        elements: DialogElement[] | null;
        submit_label: string;
        notify_on_cancel: boolean;
        state: string;
    };
}

export interface BotRecord {
    user_id: string;
    username?: string;
    display_name?: string;
    description?: string;
    owner_id?: string;
    delete_at?: number;
}

export interface RemoteClusterRecord {
    remote_id: string;
    display_name: string;
    create_at?: number;
    last_ping_at?: number;
}

/** A request to choose from a menu, as the menu's owner made it. */
export interface MenuActionRequest {
    dataSource?: string;
    options?: unknown[];
    /**
     * JSON drops functions, so a request cannot be restored from stored text.
     */
    onSelect?: (choice: unknown) => void;
    getDynamicOptions?: (query: string) => Promise<unknown>;
    call?: AppCallRecord;
}
