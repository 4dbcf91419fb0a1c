import type {UserNotifyProps, UserRecord} from './types';

/** The user's notification settings as they are stored, or the defaults for a user without any. */
export function getNotificationProps(user?: Partial<UserRecord> | null): UserNotifyProps {
    if (user?.notify_props) {
        return user.notify_props;
    }
    const {username, first_name} = user ?? {};
    return {
        channel: 'true',
        comments: 'any',
        desktop: 'all',
        desktop_sound: 'true',
        email: 'true',
        email_threads: 'all',
        mention_keys: username ? `${username},@${username}` : '',
        push: 'mention',
        push_status: 'online',
        push_threads: 'all',
        first_name: String(Boolean(first_name)),
    };
}
