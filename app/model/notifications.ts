/** The data of a push notification. The server sends all values as text, also flags. */
export interface NotificationPayload {
    /** `clear`: the channel, or its thread `root_id`, was read on another device. `session`: the session has ended. */
    type?: 'message' | 'clear' | 'session';
    channel_id?: string;
    team_id?: string;
    post_id?: string;
    /** The thread's root post, if the message is a reply. */
    root_id?: string;
    channel_name?: string;
    sender_id?: string;
    body?: string;
    message?: string;
    from_webhook?: string;
    use_user_icon?: string;
    override_icon_url?: string;
    /** Set on notifications that the app creates itself. */
    userInfo?: {local?: boolean};
}

export interface PushNotification {
    payload?: NotificationPayload;
    /** Whether the app was visible when the notification arrived. */
    foreground?: boolean;
    /** Whether the user has tapped the notification. */
    userInteraction?: boolean;
}
