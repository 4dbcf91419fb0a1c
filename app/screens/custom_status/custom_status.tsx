import {dismissKeyboard} from '@platform/keyboard';
import {useEffect, useState} from 'react';
import {removeRecentCustomStatus, setCustomStatus, unsetCustomStatus} from '@/actions/users/custom_status';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useSinglePress} from '@/hooks/use_single_press';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {
    CustomStatusDuration,
    type CustomStatusDurationValue,
    CustomStatus as CustomStatusLimits,
    durationValues,
} from '@/model/users/custom_status';
import type {UserCustomStatus} from '@/model/users/types';
import {goToScreen, setButtons} from '@/navigation/helpers';
import {openEmojiPicker} from '@/navigation/open/open_emoji_picker';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {getRecentCustomStatuses, isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import type {GlobalState} from '@/store/state';
import {getCurrentMomentForTimezone} from '@/utils/time';
import styles from './custom_status.module.css';
import {CustomStatusSuggestion} from './custom_status_suggestion';
import {calculateExpiryTime, getRoundedTime, toUtcText} from './expiry_time';
import {CUSTOM_STATUS_SUGGESTIONS} from './suggestions';

const {DATE_AND_TIME, DONT_CLEAR, TODAY} = CustomStatusDuration;

/** What a status without an emoji of its own gets. */
const SPEECH = 'speech_balloon';

interface Choice {
    emoji: string;
    text: string;
    duration: CustomStatusDurationValue;
    /** For a date and time of the user's own. */
    expires_at: string;
}

const durationOf = ({duration}: UserCustomStatus) => (duration || DONT_CLEAR) as CustomStatusDurationValue;

/** Also one that has ended, which the server keeps until it is removed. */
const hasStoredStatus = (state: GlobalState) => Boolean(getCurrentUser(state)?.props?.customStatus);

/** Lets the user say what they are up to, and for how long. */
export function CustomStatus() {
    const text = useText();
    const locale = useLocale();
    const press = useSinglePress();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const close = useCloseModal();
    const current = useCustomStatus();
    const hasStored = useSelector(hasStoredStatus);
    const recent = useSelector(getRecentCustomStatuses);
    const zone = useSelector(getCurrentUserTimezone);
    const isExpirySupported = useSelector(isCustomStatusExpirySupported);
    const [choice, setChoice] = useState<Choice>(() => {
        const duration = current ? durationOf(current) : TODAY;
        const rounded = toUtcText(getRoundedTime(getCurrentMomentForTimezone(zone)));
        return {
            emoji: current?.emoji ?? '',
            text: current?.text ?? '',
            duration,
            expires_at: (duration === DATE_AND_TIME && current?.expires_at) || rounded,
        };
    });
    const change = (changed: Partial<Choice>) => setChoice(last => ({...last, ...changed}));
    const isBlank = !choice.emoji && !choice.text;

    const done = text('mobile.custom_status.modal_confirm');
    useEffect(() => {
        const button = {id: 'update-custom-status', text: done, testID: 'custom_status.done.button'};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, done]);

    const isUnchanged = () =>
        current !== undefined &&
        current.emoji === choice.emoji &&
        current.text === choice.text &&
        durationOf(current) === choice.duration &&
        (choice.duration !== DATE_AND_TIME || current.expires_at === choice.expires_at);

    const save = async () => {
        if (isBlank) {
            if (hasStored) {
                dispatch(unsetCustomStatus()).then(
                    ({error}) => error && AppEventEmitter.emit('set_custom_status', error),
                );
            }
        } else if (!isUnchanged()) {
            const {duration, expires_at} = choice;
            const {error} = await dispatch(
                setCustomStatus({
                    emoji: choice.emoji || SPEECH,
                    text: choice.text.trim(),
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

    const chooseEmoji = () => openEmojiPicker({id: 'mobile.custom_status.choose_emoji'}, emoji => change({emoji}));
    const chooseExpiry = (initialDuration: CustomStatusDurationValue) =>
        goToScreen(
            'ClearAfter',
            {id: 'mobile.custom_status.clear_after'},
            {
                initialDuration,
                initialExpiresAt: choice.expires_at,
                handleClearAfterClick: (duration, expires_at) => change({duration, expires_at}),
            },
        );
    const chooseRecent = (status: UserCustomStatus) => {
        const duration = durationOf(status);
        change({emoji: status.emoji, text: status.text, duration});
        if (duration === DATE_AND_TIME) {
            chooseExpiry(duration);
        }
    };

    const suggestions = CUSTOM_STATUS_SUGGESTIONS.filter(
        ({message}) => !recent.some(status => status.text === text(message)),
    );
    const emoji = choice.emoji || (choice.text && SPEECH);
    return (
        <main className="page" data-testid="custom_status.screen">
            <div className={styles.input}>
                <button
                    type="button"
                    className="icon-button"
                    aria-label={text('mobile.custom_status.choose_emoji')}
                    data-testid={`custom_status.emoji.${emoji || 'default'}`}
                    onClick={() => press(chooseEmoji)}
                >
                    {emoji ? <EmojiView emojiName={emoji} size={20} /> : <OrvicIcon name="emoticon-happy-outline" />}
                </button>
                <input
                    value={choice.text}
                    placeholder={text('custom_status.set_status')}
                    aria-label={text('custom_status.set_status')}
                    maxLength={CustomStatusLimits.CUSTOM_STATUS_TEXT_CHARACTER_LIMIT}
                    autoCapitalize="none"
                    autoCorrect="off"
                    enterKeyHint="go"
                    data-testid="custom_status.input"
                    onChange={event => change({text: event.target.value})}
                />
                {!isBlank && (
                    <CustomStatusClearButton
                        onPress={() => change({emoji: '', text: '', duration: TODAY})}
                        testID="custom_status.input.clear.button"
                    />
                )}
            </div>
            {!isBlank && isExpirySupported && (
                <Row
                    title={text('mobile.custom_status.clear_after')}
                    value={
                        <span data-testid={`custom_status.duration.${choice.duration}`}>
                            {choice.duration === DATE_AND_TIME ? (
                                <CustomStatusExpiry time={choice.expires_at} />
                            ) : (
                                text(durationValues[choice.duration].id)
                            )}
                        </span>
                    }
                    trailing={<OrvicIcon name="chevron-right" />}
                    onPress={() => press(() => chooseExpiry(choice.duration))}
                    testID="custom_status.clear_after.action"
                />
            )}
            {recent.length > 0 && (
                <div className="group" data-testid="custom_status.recents">
                    <SectionHeader>{text('custom_status.suggestions.recent_title')}</SectionHeader>
                    {recent.map(status => (
                        <CustomStatusSuggestion
                            key={status.text}
                            emoji={status.emoji}
                            text={status.text}
                            duration={durationOf(status)}
                            isExpirySupported={isExpirySupported}
                            onPress={() => chooseRecent(status)}
                            onClear={status.expires_at ? () => dispatch(removeRecentCustomStatus(status)) : undefined}
                        />
                    ))}
                </div>
            )}
            {suggestions.length > 0 && (
                <div className="group" data-testid="custom_status.suggestions">
                    <SectionHeader>{text('custom_status.suggestions.title')}</SectionHeader>
                    {suggestions.map(({emoji: suggested, message, durationDefault}) => (
                        <CustomStatusSuggestion
                            key={message}
                            emoji={suggested}
                            text={text(message)}
                            duration={durationDefault}
                            isExpirySupported={isExpirySupported}
                            onPress={() => change({emoji: suggested, text: text(message), duration: durationDefault})}
                        />
                    ))}
                </div>
            )}
        </main>
    );
}
