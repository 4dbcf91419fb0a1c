import {dismissKeyboard} from '@platform/keyboard';
import {useEffect, useState} from 'react';
import {setCustomStatus, unsetCustomStatus} from '@/actions/users/custom_status';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useSinglePress} from '@/hooks/use_single_press';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {CustomStatusDuration, type CustomStatusDurationValue, durationValues} from '@/model/users/custom_status';
import type {UserCustomStatus} from '@/model/users/types';
import {goToScreen, setButtons} from '@/navigation/helpers';
import {openEmojiPicker} from '@/navigation/open/open_emoji_picker';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import type {GlobalState} from '@/store/state';
import {getCurrentMomentForTimezone} from '@/utils/time';
import {calculateExpiryTime, getDuration, getRoundedTime, toUtcText} from './expiry_time';
import {StatusInput} from './status_input';
import {SuggestionLists} from './suggestion_lists';

const {DATE_AND_TIME, DONT_CLEAR, TODAY} = CustomStatusDuration;

/** The emoji of a status that has a text only. */
const DEFAULT_EMOJI = 'speech_balloon';

/** The status as edited on this screen. */
interface Draft {
    emoji: string;
    text: string;
    duration: CustomStatusDurationValue;
    /** Only used with the duration `DATE_AND_TIME`. */
    expires_at: string;
}

/** Includes an expired status, which the server keeps until it is removed. */
const hasStoredStatus = (state: GlobalState) => Boolean(getCurrentUser(state)?.props?.customStatus);

function createDraft(current: UserCustomStatus | undefined, zone: string | undefined): Draft {
    const duration = current ? getDuration(current) : TODAY;
    const nextHalfHour = toUtcText(getRoundedTime(getCurrentMomentForTimezone(zone)));
    return {
        emoji: current?.emoji ?? '',
        text: current?.text ?? '',
        duration,
        expires_at: (duration === DATE_AND_TIME && current?.expires_at) || nextHalfHour,
    };
}

const isUnchanged = (draft: Draft, current: UserCustomStatus | undefined): boolean =>
    current !== undefined &&
    current.emoji === draft.emoji &&
    current.text === draft.text &&
    getDuration(current) === draft.duration &&
    (draft.duration !== DATE_AND_TIME || current.expires_at === draft.expires_at);

function ClearAfterRow({draft: {duration, expires_at}, onPress}: {draft: Draft; onPress: () => void}) {
    const text = useText();
    return (
        <Row
            title={text('mobile.custom_status.clear_after')}
            value={
                <span data-testid={`custom_status.duration.${duration}`}>
                    {duration === DATE_AND_TIME ? (
                        <CustomStatusExpiry time={expires_at} />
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

/** Sets or clears the custom status of the user. */
export function CustomStatus() {
    const text = useText();
    const locale = useLocale();
    const press = useSinglePress();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const close = useCloseModal();
    const current = useCustomStatus();
    const hasStored = useSelector(hasStoredStatus);
    const zone = useSelector(getCurrentUserTimezone);
    const isExpirySupported = useSelector(isCustomStatusExpirySupported);
    const [draft, setDraft] = useState(() => createDraft(current, zone));
    const change = (changed: Partial<Draft>) => setDraft(last => ({...last, ...changed}));
    const isBlank = !draft.emoji && !draft.text;

    const doneText = text('mobile.custom_status.modal_confirm');
    useEffect(() => {
        const button = {id: 'update-custom-status', text: doneText, testID: 'custom_status.done.button'};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, doneText]);

    const save = async () => {
        if (isBlank) {
            if (hasStored) {
                dispatch(unsetCustomStatus()).then(
                    ({error}) => error && AppEventEmitter.emit('set_custom_status', error),
                );
            }
        } else if (!isUnchanged(draft, current)) {
            const {duration, expires_at} = draft;
            const {error} = await dispatch(
                setCustomStatus({
                    emoji: draft.emoji || DEFAULT_EMOJI,
                    text: draft.text.trim(),
                    duration: isExpirySupported ? duration : DONT_CLEAR,
                    expires_at: isExpirySupported ? calculateExpiryTime(duration, expires_at, zone, locale) : '',
                }),
            );
            AppEventEmitter.emit('set_custom_status', error);
        }
        dismissKeyboard();
        close();
    };
    useTopBarButtons(id => {
        if (id === 'update-custom-status') {
            press(save);
        }
    });

    const selectEmoji = () => openEmojiPicker({id: 'mobile.custom_status.choose_emoji'}, emoji => change({emoji}));
    const selectExpiry = (initialDuration: CustomStatusDurationValue) =>
        goToScreen(
            'ClearAfter',
            {id: 'mobile.custom_status.clear_after'},
            {
                initialDuration,
                initialExpiresAt: draft.expires_at,
                handleClearAfterClick: (duration, expires_at) => change({duration, expires_at}),
            },
        );
    const selectSuggestion = (status: Omit<Draft, 'expires_at'>) => {
        change(status);
        if (status.duration === DATE_AND_TIME) {
            selectExpiry(DATE_AND_TIME);
        }
    };

    return (
        <main className="page" data-testid="custom_status.screen">
            <StatusInput
                emoji={draft.emoji || (draft.text && DEFAULT_EMOJI)}
                message={draft.text}
                onEmojiPress={() => press(selectEmoji)}
                onChangeMessage={message => change({text: message})}
                onClear={isBlank ? undefined : () => change({emoji: '', text: '', duration: TODAY})}
            />
            {!isBlank && isExpirySupported && (
                <ClearAfterRow draft={draft} onPress={() => press(() => selectExpiry(draft.duration))} />
            )}
            <SuggestionLists isExpirySupported={isExpirySupported} onSelect={selectSuggestion} />
        </main>
    );
}
