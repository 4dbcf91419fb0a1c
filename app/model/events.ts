import {Emitter} from '@/utils/emitter';
import type {PushNotification} from './notifications';
import type {ClientConfig} from './server';

/** The event that inserts a text at the cursor of the channel's composer. */
export const INSERT_TO_DRAFT = 'insert_to_draft';

/** The event that inserts a text at the cursor of the thread's composer. */
export const INSERT_TO_COMMENT = 'insert_to_comment';

/**
 * The events that parts of the app send each other, each with its data. An event with the name of a server event means
 * that the app has handled that one.
 */
export interface AppEvents {
    /** The user was signed out. Has the reason unless the user asked for it. */
    NAVIGATION_RESET: string | undefined;
    /** The server has accepted the session and sent the user's data. */
    user_loaded: undefined;
    /** Somebody has signed in, and the session is stored. */
    signed_in: undefined;
    /** The server has answered for this user, and not for the stored one. */
    USER_CHANGED: string;
    /** Closes the sheet of the `SlideUp` screen. */
    CLOSE_SLIDE_UP: undefined;
    /** The user is in no team. Opens the screen for joining one. */
    NAVIGATION_NO_TEAMS: undefined;
    /** The teams could not be loaded. Opens the screen that says so. */
    NAVIGATION_ERROR_TEAMS: undefined;
    /** A new banner for a notification is about to open. The previous one closes. */
    NAVIGATION_SHOW_OVERLAY: undefined;
    /** All screens above the main one were closed. */
    NAVIGATION_DISMISS_AND_POP_TO_ROOT: undefined;
    /** The store was emptied, so the user's data has to be loaded again. */
    RESTART_APP: undefined;
    /** Closes the channel drawer. A sidebar beside the channel goes back from the teams to the channels. */
    CLOSE_MAIN_SIDEBAR: undefined;
    MAIN_SIDEBAR_DID_CLOSE: undefined;
    /** The sidebar beside the channel can be reached, for example because the menu above it has closed. */
    MAIN_SIDEBAR_UNCOVERED: undefined;
    BLUR_POST_DRAFT: undefined;
    /** Makes the open composers save their texts to the store at once. */
    SAVE_DRAFTS: undefined;
    /** The message list on the screen of this name scrolls to the newest message. */
    'scroll-to-bottom': string;
    /** A message could not be sent, and stays in the open list with a notice. */
    post_failed: undefined;
    /** The uploaded share of a draft's file, from 0 to 1 in steps of 0.1. */
    upload_progress: {clientId: string; share: number};
    /** These posts are visible, and may load their images. */
    scrolled: Record<string, true>;

    /** A push notification has arrived while the app is visible. Shows a banner. */
    NOTIFICATION_IN_APP: PushNotification;
    /** Whether a bar is shown between the channel's header and its messages. */
    INDICATOR_BAR_VISIBLE: boolean;

    config_changed: ClientConfig;
    server_version_changed: string;
    /** Opens the default channel of this team, or of the current one. */
    switch_to_default_channel: string | undefined;
    /** The user was removed from the current channel, which has this name. */
    removed_from_channel: string;
    /** The custom status was set, or could not be set or removed because of this error. */
    set_custom_status: unknown;
    /** Somebody in a call started or stopped speaking. */
    'custom_com.halvane.calls_user_voice_on': {channelId: string; userId: string};
    'custom_com.halvane.calls_user_voice_off': {channelId: string; userId: string};
    /** Opens the thread of a post. */
    goToThread: {id: string; channel_id: string; root_id?: string};

    /* Unused: only app/unused emits these, if anything. */
    /** Closes the menu of options that is open. */
    NAVIGATION_CLOSE_MODAL: undefined;
    CLOSE_SETTINGS_SIDEBAR: undefined;
    [INSERT_TO_DRAFT]: string;
    [INSERT_TO_COMMENT]: string;
    /** Carries the new value of the preference: "on" or "off". */
    crt_preference_changed: string;

    /* Unused: nothing listens to these. */
    MAIN_SIDEBAR_DID_OPEN: undefined;
    JOIN_CALL_BAR_VISIBLE: boolean;
    CURRENT_CALL_BAR_VISIBLE: boolean;
    /** An error was added to the store's error log. */
    LOG_ERROR: unknown;
}

export const AppEventEmitter = new Emitter<AppEvents>();

/** Opens the thread of a post, or that of its root post if it is a reply. */
export const goToThread = (post: AppEvents['goToThread']): void => AppEventEmitter.emit('goToThread', post);

/** Closes the channel drawer, or shows the channels in a sidebar that stays open. */
export const closeMainSidebar = (): void => AppEventEmitter.emit('CLOSE_MAIN_SIDEBAR');

/** Takes the focus from the composer, which closes the keyboard. */
export const blurPostDraft = (): void => AppEventEmitter.emit('BLUR_POST_DRAFT');

/** Lets posts that have become visible load their images. */
export const reportVisiblePosts = (postIds: readonly string[]): void =>
    AppEventEmitter.emit('scrolled', Object.fromEntries(postIds.map(id => [id, true as const])));
