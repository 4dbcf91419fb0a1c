/*
 * Draws the editing row of a custom status: a button with the emoji, a one-line text box and, if
 * asked for, a button that clears. It holds no status of its own. Emoji and text come in as props,
 * and presses, edits and Enter go out through callbacks, so the parent has to pass the changed
 * values back before the user sees them.
 */
import {useRef} from 'react';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {isSendKey} from '@/components/kit/fields/send_key';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {useFirstField} from '@/hooks/use_first_field';
import {useText} from '@/i18n/use_text';
import {toSpokenName} from '@/model/emojis/emojis';
import {CustomStatus as CustomStatusLimits} from '@/model/users/custom_status';
import styles from './custom_status.module.css';

interface Props {
    /**
     * May be empty: the button then shows the outline icon, and its test id ends in `default`.
     */
    emoji: string;
    message: string;
    /** Whether the user has this status. */
    isSaved: boolean;
    onEmojiPress: () => void;
    /**
     * Gets the whole value of the box after an edit, untrimmed. The input is controlled, so a
     * parent that ignores the call leaves the old text standing.
     */
    onChangeMessage: (message: string) => void;
    /** Called for Enter on a physical keyboard. */
    onEnter: () => void;
    /** Left out if there is nothing to clear. */
    onClear?: () => void;
}

/** The text field of a custom status, with a button that selects the emoji. */
export function StatusInput({emoji, message, isSaved, onEmojiPress, onChangeMessage, onEnter, onClear}: Props) {
    const text = useText();
    const field = useRef<HTMLInputElement>(null);
    // Takes the ref and not the element, as `field.current` is still null during the first render.
    useFirstField(field, isSaved);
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
                ref={field}
                value={message}
                placeholder={text('custom_status.set_status')}
                aria-label={text('custom_status.set_status')}
                maxLength={CustomStatusLimits.CUSTOM_STATUS_TEXT_CHARACTER_LIMIT}
                autoCapitalize="none"
                autoCorrect="off"
                enterKeyHint="go"
                data-text-box
                data-testid="custom_status.input"
                onChange={event => onChangeMessage(event.target.value)}
                onKeyDown={event => isSendKey(event) && onEnter()}
            />
            {onClear && <CustomStatusClearButton onPress={onClear} testID="custom_status.input.clear.button" />}
        </div>
    );
}
