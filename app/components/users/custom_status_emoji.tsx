import {EmojiView} from '@/components/emoji_view';
import {useCustomStatus} from '@/hooks/use_custom_status';

interface Props {
    userID?: string;
    emojiSize?: number;
    className?: string;
    testID?: string;
}

/** The emoji of a user's custom status, by default the current user's. Hidden after the status has expired. */
export function CustomStatusEmoji({userID, emojiSize = 16, className, testID}: Props) {
    const status = useCustomStatus(userID);
    if (!status?.emoji) {
        return null;
    }
    const id = `custom_status_emoji.${status.emoji}`;
    return (
        <span className={className} data-testid={testID ? `${testID}.${id}` : id}>
            <EmojiView emojiName={status.emoji} size={emojiSize} literal={status.emoji} />
        </span>
    );
}
