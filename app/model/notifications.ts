/** What the server pushes of a message: all of it is text. */
export interface NotificationPayload {
    /** `clear` says that the channel was read elsewhere, `session` that the user is signed out. */
    type?: 'message' | 'clear' | 'session';
    channel_id?: string;
    team_id?: string;
    post_id?: string;
    /** Of the thread, when the message is a reply. */
    root_id?: string;
    channel_name?: string;
    sender_id?: string;
    body?: string;
    message?: string;
    from_webhook?: string;
    use_user_icon?: string;
    override_icon_url?: string;
    /** Of a notification that the app gives itself. */
    userInfo?: {local?: boolean};
}

export interface PushNotification {
    payload?: NotificationPayload;
}
