import type {Choice} from './forms/fields';

/** The choices that the user made in the menus of a post, by the menu's action id. */
export type MenuChoices = Record<string, Choice | undefined>;

/** A menu that the selector screen shows. */
export interface SelectorRequest {
    /** "users", "channels" or "dynamic". Without one, `options` is the whole menu. */
    dataSource?: string;
    options?: readonly Choice[];
    /** Searches the options of a "dynamic" menu. */
    getDynamicOptions?: (query: string) => Promise<{data?: readonly Choice[]; error?: unknown}>;
    onSelect: (choices: Choice[]) => void;
}

/** A slash command. `trigger` is its name without the slash. */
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
    token?: string;
}

export interface CommandSuggestion {
    /** The text after the slash once the user has chosen the suggestion. */
    Complete: string;
    /** The title of the row. */
    Suggestion: string;
    Hint: string;
    Description: string;
    IconData?: string;
    /** Set on the rows of users and channels, with their id as `item`. */
    type?: 'user' | 'channel';
    item?: string;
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

export interface DialogForm {
    callback_id: string;
    title: string;
    introduction_text: string;
    icon_url: string;
    elements: DialogElement[];
    submit_label: string;
    /** Whether the integration is told when the user closes the dialog. */
    notify_on_cancel: boolean;
    /** Sent back unchanged with the submission. */
    state: string;
}

/** A form that an integration opens. */
export interface InteractiveDialogRecord {
    trigger_id: string;
    url: string;
    /** Undefined if the integration has sent an invalid form. */
    dialog?: DialogForm;
}

export interface DialogSubmission {
    url: string;
    callback_id: string;
    state: string;
    /** Element name to value. */
    submission?: Record<string, unknown>;
    cancelled?: boolean;
    channel_id?: string;
    team_id?: string;
}

export interface DialogSubmissionResponse {
    /** Element name to error message. */
    errors?: Record<string, string>;
    error?: string;
}
