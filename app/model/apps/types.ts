export interface AppCallRecord {
    path: string;
    /** Entity name to one of `AppExpandLevels`. */
    expand?: Record<string, string>;
}

/** A command, button or menu item that an app adds to the client, or a group of them in `bindings`. */
export interface AppBindingRecord {
    app_id: string;
    location: string;
    label: string;
    icon?: string;
    hint?: string;
    description?: string;
    call?: AppCallRecord;
    form?: AppFormRecord;
    bindings?: AppBindingRecord[];
}

/** Tells an app which of its bindings was used, and where. */
export interface AppContext {
    app_id: string;
    location?: string;
    channel_id?: string;
    team_id?: string;
    post_id?: string;
    root_id?: string;
    user_agent?: string;
}

export type AppFormValue = string | boolean | AppSelectOption | AppSelectOption[] | null;

export interface AppCallRequest extends AppCallRecord {
    context: AppContext;
    values?: Record<string, AppFormValue>;
    /** The slash command as the user typed it. */
    raw_command?: string;
    /** The text for which a menu's options are looked up. */
    query?: string;
    /** The menu that is searched, or the field whose change refreshes the form. */
    selected_field?: string;
}

export interface AppFormRecord {
    title?: string;
    header?: string;
    fields?: AppFieldRecord[];
    /** The field whose options become the form's submit buttons. */
    submit_buttons?: string;
    call?: AppCallRecord;
}

export interface AppFieldRecord {
    name: string;
    type: string;
    /** Names the field in a command: "title" for the flag "--title". */
    label?: string;
    /** The label in a form, if it differs from `label`. */
    modal_label?: string;
    hint?: string;
    description?: string;
    value?: AppFormValue;
    is_required?: boolean;
    readonly?: boolean;
    /** The command's positional argument that fills the field; -1 takes the rest of the line. */
    position?: number;
    options?: AppSelectOption[];
    subtype?: string;
    max_length?: number;
    multiselect?: boolean;
    /** Whether a change of the value loads the form again. */
    refresh?: boolean;
}

export interface AppSelectOption {
    label: string;
    value: string;
    icon_data?: string;
}

export interface AppCallResponse {
    /** One of `AppCallResponseTypes`. Absent means "ok", except in `handleAppAnswer`, which reports an error then. */
    type?: string;
    markdown?: string;
    data?: {items?: AppSelectOption[]; errors?: Record<string, string>};
    error?: string;
    navigate_to_url?: string;
    use_external_browser?: boolean;
    call?: AppCallRecord;
    form?: AppFormRecord;
    /** The app's bot user is the author of posts made from the answer. */
    app_metadata?: {bot_user_id?: string};
}
