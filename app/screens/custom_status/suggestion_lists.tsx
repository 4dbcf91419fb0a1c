/*
 * Offers statuses to pick from in two groups, and leaves out a group that has no entries. Recent
 * ones come from the store, the others from the fixed list, whose message ids are translated here.
 * A press on a row only reports its emoji, text and duration through `onSelect`, while clearing a
 * recent one goes to the store as an action.
 */
import {removeRecentCustomStatus} from '@/actions/users/custom_status';
import {SectionHeader} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import type {CustomStatusDurationValue} from '@/model/users/custom_status';
import {getDuration} from '@/model/users/custom_status_expiry';
import {useDispatch, useSelector} from '@/store/react';
import {getRecentCustomStatuses} from '@/store/selectors/users/custom_status';
import {CustomStatusSuggestion} from './custom_status_suggestion';
import {CUSTOM_STATUS_SUGGESTIONS} from './suggestions';

interface Props {
    /**
     * Passed on to the rows as it is. It changes neither which rows appear nor the duration that
     * `onSelect` gets.
     */
    isExpirySupported: boolean;
    /**
     * A recent status is reported without its `expires_at`, so an end time has to be worked out
     * anew from the duration.
     */
    onSelect: (status: {emoji: string; text: string; duration: CustomStatusDurationValue}) => void;
}

/**
 * The recent custom statuses, and the suggested ones that are not among them. Only recent ones that expire can be
 * removed.
 */
export function SuggestionLists({isExpirySupported, onSelect}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    // The rows use the text as their React key, so no two entries may share one.
    const recent = useSelector(getRecentCustomStatuses);
    // Only the texts are compared, in the language shown now. A recent status with the same text
    // but another emoji or duration still hides the suggestion, while one saved in another
    // language doesn't.
    const suggestions = CUSTOM_STATUS_SUGGESTIONS.filter(
        ({message}) => !recent.some(status => status.text === text(message)),
    );
    return (
        <>
            {recent.length > 0 && (
                <div className="group" data-testid="custom_status.recents">
                    <SectionHeader>{text('custom_status.suggestions.recent_title')}</SectionHeader>
                    {recent.map(status => (
                        <CustomStatusSuggestion
                            key={status.text}
                            emoji={status.emoji}
                            text={status.text}
                            duration={getDuration(status)}
                            isExpirySupported={isExpirySupported}
                            onPress={() =>
                                onSelect({emoji: status.emoji, text: status.text, duration: getDuration(status)})
                            }
                            onClear={status.expires_at ? () => dispatch(removeRecentCustomStatus(status)) : undefined}
                        />
                    ))}
                </div>
            )}
            {suggestions.length > 0 && (
                <div className="group" data-testid="custom_status.suggestions">
                    <SectionHeader>{text('custom_status.suggestions.title')}</SectionHeader>
                    {suggestions.map(({emoji, message, durationDefault: duration}) => (
                        <CustomStatusSuggestion
                            key={message}
                            emoji={emoji}
                            text={text(message)}
                            duration={duration}
                            isExpirySupported={isExpirySupported}
                            onPress={() => onSelect({emoji, text: text(message), duration})}
                        />
                    ))}
                </div>
            )}
        </>
    );
}
