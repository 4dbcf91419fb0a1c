/*
 * Edits a draft of the user's custom status and saves it. The draft starts from the current status
 * or from one that could not be saved, and each control merges its part into it. The button in the
 * top bar and the Enter key both lead to `finish`, which swaps the form for a spinner and starts
 * `save`. A failed save stores the draft again before the screen closes.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {useEffect, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useFormTexts} from '@/hooks/use_form_texts';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {CustomStatusDuration, type CustomStatusDurationValue, durationValues} from '@/model/users/custom_status';
import {calculateExpiryTime} from '@/model/users/custom_status_expiry';
import {goToScreen, setButtons} from '@/navigation/helpers';
import {openEmojiPicker} from '@/navigation/open/open_emoji_picker';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import styles from './custom_status.module.css';
import {createDraft, DEFAULT_EMOJI, isBlank, type StatusDraft, saveStatus} from './status_draft';
import {StatusInput} from './status_input';
import {SuggestionLists} from './suggestion_lists';

const {DATE_AND_TIME, TODAY} = CustomStatusDuration;

/**
 * Only a selected date and time shows `expires_at`; the other durations show their name and ignore
 * that field.
 */
function ClearAfterRow({draft: {duration, expires_at}, onPress}: {draft: StatusDraft; onPress: () => void}) {
    const text = useText();
    return (
        <Row
            title={text('mobile.custom_status.clear_after')}
            value={
                <span data-testid={`custom_status.duration.${duration}`}>
                    {duration === DATE_AND_TIME ? (
                        <CustomStatusExpiry time={expires_at} className={styles.expiry} />
                    ) : (
                        text(durationValues[duration].id)
                    )}
                </span>
            }
            trailing={<OrvicIcon name="chevron-right" />}
            onPress={onPress}
            testID="custom_status.clear_after.action"
        />
    );
}

/** Lets the user set or clear their custom status. */
export function CustomStatus() {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const close = useCloseModal();
    const [isSaving, setSaving] = useState(false);
    const current = useCustomStatus();
    const locale = useLocale();
    const zone = useSelector(getCurrentUserTimezone);
    const isExpirySupported = useSelector(isCustomStatusExpirySupported);
    // The screen closes also if the status can't be saved. The next one then starts with the same draft, unless another
    // device has changed the status since.
    const formId = `custom_status ${current?.emoji} ${current?.text}`;
    const failed = useFormTexts<StatusDraft>(formId, createDraft(current, zone));
    // Read on the first render only, so a status that changes elsewhere while the screen is open
    // doesn't overwrite what the user is typing.
    const [draft, setDraft] = useState(failed.texts);
    // Merges into the latest draft instead of the one from this render. A change to the emoji
    // therefore keeps the text, and callbacks from other screens may run late without undoing
    // newer edits.
    const change = (changed: Partial<StatusDraft>) => setDraft(last => ({...last, ...changed}));
    // A duration that is chosen again starts anew.
    const [isTimeChosen, setTimeChosen] = useState(false);
    const changeWithTime = (changed: Partial<StatusDraft>) => {
        setTimeChosen(true);
        change(changed);
    };

    const doneText = text('mobile.custom_status.modal_confirm');
    useEffect(() => {
        const button = {id: 'update-custom-status', text: doneText, testID: 'custom_status.done.button'};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, doneText]);

    // The stored draft is forgotten first and put back only on failure, so a successful save
    // leaves none behind.
    const save = async () => {
        dismissKeyboard();
        failed.forget();
        // `current` is passed only while no time was picked. After a pick, undefined takes its
        // place, even if the duration is the same as before.
        if (!(await dispatch(saveStatus(draft, isTimeChosen ? undefined : current)))) {
            failed.change(draft);
        }
        close();
    };
    const finish = () => {
        // The top bar button stays in place beside the spinner, so this check keeps a later press
        // from saving twice.
        if (!isSaving) {
            // Stays true, as the screen closes even if saving fails.
            setSaving(true);
            letTypeAhead(save());
        }
    };
    useTopBarButtons(id => {
        if (id === 'update-custom-status') {
            finish();
        }
    });

    const selectEmoji = () => openEmojiPicker({id: 'mobile.custom_status.choose_emoji'}, emoji => change({emoji}));
    // Takes the duration as a parameter because `selectSuggestion` calls this right after a state
    // update, when `draft` still holds the previous duration.
    const selectExpiry = (initialDuration: CustomStatusDurationValue) =>
        goToScreen(
            'ClearAfter',
            {id: 'mobile.custom_status.clear_after'},
            {
                initialDuration,
                // The preset half hour may have passed while the user was writing.
                initialExpiresAt: calculateExpiryTime(DATE_AND_TIME, draft.expires_at, zone, locale),
                // Runs when the other screen is confirmed. Emoji and text are not part of the
                // change and stay as they are.
                handleClearAfterClick: (duration, expires_at) => changeWithTime({duration, expires_at}),
            },
        );
    // A suggestion carries no `expires_at`, so the merge keeps the draft's earlier one. That
    // doesn't matter for a fixed duration, but a date and time must be selected anew, so the other
    // screen opens at once.
    const selectSuggestion = (status: Omit<StatusDraft, 'expires_at'>) => {
        changeWithTime(status);
        if (status.duration === DATE_AND_TIME) {
            selectExpiry(DATE_AND_TIME);
        }
    };

    // A draft with a text but no emoji is displayed with `DEFAULT_EMOJI`, while the draft itself
    // keeps the empty emoji. With neither, the input gets an empty string. The row for the expiry
    // appears only if the draft isn't blank and expiry is supported.
    return isSaving ? (
        <LoadingSpinner />
    ) : (
        <main className="page" data-testid="custom_status.screen">
            <StatusInput
                emoji={draft.emoji || (draft.text && DEFAULT_EMOJI)}
                message={draft.text}
                isSaved={draft.text === current?.text}
                onEmojiPress={selectEmoji}
                onChangeMessage={message => change({text: message})}
                onEnter={finish}
                onClear={isBlank(draft) ? undefined : () => change({emoji: '', text: '', duration: TODAY})}
            />
            {!isBlank(draft) && isExpirySupported && (
                <ClearAfterRow draft={draft} onPress={() => selectExpiry(draft.duration)} />
            )}
            <SuggestionLists isExpirySupported={isExpirySupported} onSelect={selectSuggestion} />
        </main>
    );
}
