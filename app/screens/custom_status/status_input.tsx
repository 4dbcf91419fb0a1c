import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {useText} from '@/i18n/use_text';
import {toSpokenName} from '@/model/emojis/emojis';
import {CustomStatus as CustomStatusLimits} from '@/model/users/custom_status';
import styles from './custom_status.module.css';

interface Props {
    emoji: string;
    message: string;
    onEmojiPress: () => void;
    onChangeMessage: (message: string) => void;
    /** Left out if there is nothing to clear. */
    onClear?: () => void;
}

/** The text field of a custom status, with a button that selects the emoji. */
export function StatusInput({emoji, message, onEmojiPress, onChangeMessage, onClear}: Props) {
    const text = useText();
    return (
        <div className={styles.input}>
            <button
                type="button"
                className="icon-button"
                aria-label={text('mobile.custom_status.choose_emoji')}
                aria-description={toSpokenName(emoji)}
                data-testid={`custom_status.emoji.${emoji || 'default'}`}
                onClick={onEmojiPress}
            >
                {emoji ? <EmojiView emojiName={emoji} size={20} /> : <OrvicIcon name="emoticon-happy-outline" />}
            </button>
            <input
                value={message}
                placeholder={text('custom_status.set_status')}
                aria-label={text('custom_status.set_status')}
                maxLength={CustomStatusLimits.CUSTOM_STATUS_TEXT_CHARACTER_LIMIT}
                autoCapitalize="none"
                autoCorrect="off"
                enterKeyHint="go"
                data-testid="custom_status.input"
                onChange={event => onChangeMessage(event.target.value)}
            />
            {onClear && <CustomStatusClearButton onPress={onClear} testID="custom_status.input.clear.button" />}
        </div>
    );
}
