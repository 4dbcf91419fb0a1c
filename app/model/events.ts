import type {ChannelRecord} from '@/model/channels/types';
import {Emitter} from '@/utils/emitter';
import type {PushNotification} from './notifications';
import type {ClientConfig} from './server';

/**
 * Every event that parts of the app tell each other of, and what comes with it. Where the server has an event of the
 * same name, this is the app's own word that it has been dealt with.
 */
export interface AppEvents {
    /** The user is signed out. Carries the reason when it was not the user's wish. */
    NAVIGATION_RESET: string | undefined;
    NAVIGATION_CLOSE_MODAL: undefined;
    NAVIGATION_NO_TEAMS: undefined;
    NAVIGATION_ERROR_TEAMS: undefined;
    /** The user, for whom there was no team to show, can be shown one. */
    NAVIGATION_HAS_TEAM: undefined;
    NAVIGATION_SHOW_OVERLAY: undefined;
    NAVIGATION_DISMISS_AND_POP_TO_ROOT: undefined;
    RESTART_APP: undefined;
    CLOSE_MAIN_SIDEBAR: undefined;
    MAIN_SIDEBAR_DID_CLOSE: undefined;
    MAIN_SIDEBAR_DID_OPEN: undefined;
    CLOSE_SETTINGS_SIDEBAR: undefined;
    BLUR_POST_DRAFT: undefined;
    /** A text for the composer, at its cursor. */
    insert_to_draft: string;
    /** A text for the composer of the open thread. */
    insert_to_comment: string;
    /** A message was sent: the list on the screen of that name goes to its newest one. */
    'scroll-to-bottom': string;
    /** How much of a draft's file has reached the server, in tenths from 0 to 1. */
    upload_progress: {clientId: string; share: number};
    /** The posts in view, which load their pictures now. */
    scrolled: Record<string, true>;

    NOTIFICATION_IN_APP: PushNotification;
    /** Whether there is a bar between the channel's own bar and its messages. */
    INDICATOR_BAR_VISIBLE: boolean;
    JOIN_CALL_BAR_VISIBLE: boolean;
    CURRENT_CALL_BAR_VISIBLE: boolean;

    config_changed: ClientConfig;
    server_version_changed: string;
    /** Carries the new value of the preference: "on" or "off". */
    crt_preference_changed: string;
    /** Leave the current channel for the current team's default one. */
    switch_to_default_channel: string | undefined;
    /** The signed-in user was removed from the current channel, which was called so. */
    removed_from_channel: string;
    channel_updated: ChannelRecord;
    /** A post arrived in the current channel. */
    increase_post_visibility_by_one: undefined;
    /** Carries the error when the status could not be set. */
    set_custom_status: unknown;
    LOG_ERROR: unknown;
    /** Somebody in a call began to speak, and fell silent. */
    'custom_com.halvane.calls_user_voice_on': {channelId: string; userId: string};
    'custom_com.halvane.calls_user_voice_off': {channelId: string; userId: string};
    /** Shows the thread of a message. */
    goToThread: {id: string; channel_id: string; root_id?: string};
}

export const AppEventEmitter = new Emitter<AppEvents>();
