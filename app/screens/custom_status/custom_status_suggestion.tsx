/*
 * Renders one status as a pressable row, with its emoji in front and, where it applies, its
 * duration below the text. It keeps no state: pressing and clearing go straight to the callbacks
 * of the parent.
 */
import {statusEmoji} from '@/actions/emojis/custom_emojis';
import {EmojiView} from '@/components/emoji_view';
import {Row} from '@/components/kit/rows/row';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {CustomStatusDuration, type CustomStatusDurationValue, durationValues} from '@/model/users/custom_status';

interface Props {
    emoji: string;
    text: string;
    duration: CustomStatusDurationValue;
    isExpirySupported: boolean;
    onPress: () => void;
    /**
     * Left out for a row that can't be cleared, which then has no button.
     */
    onClear?: () => void;
}

/** A row that selects a recent or suggested status. */
export function CustomStatusSuggestion({emoji, text, duration, isExpirySupported, onPress, onClear}: Props) {
    const formatText = useText();
    useBackgroundLoad(statusEmoji(emoji));
    // The check for a duration comes before the lookup in `durationValues`. A date and time gets
    // no label, since the row isn't given the time itself.
    const hasLabel = isExpirySupported && duration && duration !== CustomStatusDuration.DATE_AND_TIME;
    // The clear button sits beside the row, not inside it, so pressing it doesn't also select the
    // status.
    return (
        <div className="row-with-button">
            <Row
                leading={
                    <span className="emoji">
                        <EmojiView emojiName={emoji} />
                    </span>
                }
                title={text}
                description={hasLabel && formatText(durationValues[duration].id)}
                onPress={onPress}
                testID={`custom_status_suggestion.${text}`}
            />
            {onClear && (
                <CustomStatusClearButton
                    icon="close"
                    onPress={onClear}
                    testID="custom_status_suggestion.clear.button"
                />
            )}
        </div>
    );
}
