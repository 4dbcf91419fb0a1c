/*
 * Offers the fixed durations in one group and a freely selected date and time in another. The
 * duration and the time are separate local states, and tapping a row changes only the duration.
 * Nothing reaches the caller until the button in the top bar is pressed, which hands over both
 * values and pops the screen; leaving in another way drops the changes.
 */
import {useEffect, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useText} from '@/i18n/use_text';
import {CustomStatusDuration, type CustomStatusDurationValue, durationValues} from '@/model/users/custom_status';
import {popTopScreen, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import styles from './custom_status.module.css';
import {DateTimeSelector} from './date_time_selector';

/**
 * What remains fills the first group through `Object.values`, in the order of declaration. A
 * duration added to `CustomStatusDuration` thus appears there by itself and needs an entry in
 * `durationValues` for its label.
 */
const {DATE_AND_TIME, ...FIXED_DURATIONS} = CustomStatusDuration;

interface MenuItemProps {
    duration: CustomStatusDurationValue;
    isSelected: boolean;
    /** The selected time, which is shown in place of the check mark. */
    expiryTime?: string;
    onPress: () => void;
}

/**
 * The time and the check mark exclude each other: a selected row without an `expiryTime` gets the
 * check mark.
 */
function ClearAfterMenuItem({duration, isSelected, expiryTime, onPress}: MenuItemProps) {
    const text = useText();
    const label = duration === DATE_AND_TIME ? 'custom_status.expiry_dropdown.custom' : durationValues[duration].id;
    return (
        <Row
            title={text(label)}
            value={
                expiryTime && (
                    <CustomStatusExpiry
                        time={expiryTime}
                        showTimeCompulsory
                        showToday
                        className={`${styles.expiry} ${styles.chosen}`}
                    />
                )
            }
            trailing={isSelected && !expiryTime && <OrvicIcon name="check" className={styles.chosen} />}
            aria-pressed={isSelected}
            onPress={onPress}
            testID={`clear_after.menu_item.${duration}`}
        />
    );
}

/** Lets the user select when a custom status is cleared. */
export function ClearAfter({initialDuration, initialExpiresAt, handleClearAfterClick}: ScreenProps['ClearAfter']) {
    const text = useText();
    const componentId = useComponentId();
    // The props only seed these states; later changes to them have no effect while the screen is
    // open.
    const [duration, setDuration] = useState(initialDuration);
    const [expiresAt, setExpiresAt] = useState(initialExpiresAt);

    const doneText = text('mobile.custom_status.modal_confirm');
    useEffect(() => {
        const button = {id: 'update-custom-status-clear-after', text: doneText, testID: 'clear_after.done.button'};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, doneText]);
    useTopBarButtons(id => {
        if (id === 'update-custom-status-clear-after') {
            // The time is passed along even with a fixed duration. After selecting 15:00 and then
            // tapping a fixed row, `expiresAt` still holds 15:00, so the receiver has to look at
            // the duration first.
            handleClearAfterClick(duration, expiresAt);
            popTopScreen(componentId);
        }
    });

    // The selector is mounted only for this duration. Its value lives in this component, so
    // switching to a fixed duration and back brings the selected time back.
    const isDateAndTime = duration === DATE_AND_TIME;
    return (
        <main className="page" data-testid="clear_after.screen">
            <div className="group" data-testid="clear_after.menu">
                {Object.values(FIXED_DURATIONS).map(value => (
                    <ClearAfterMenuItem
                        key={value}
                        duration={value}
                        isSelected={value === duration}
                        onPress={() => setDuration(value)}
                    />
                ))}
            </div>
            <div className="group">
                <ClearAfterMenuItem
                    duration={DATE_AND_TIME}
                    isSelected={isDateAndTime}
                    expiryTime={isDateAndTime ? expiresAt : undefined}
                    onPress={() => setDuration(DATE_AND_TIME)}
                />
                {isDateAndTime && <DateTimeSelector value={expiresAt} onChange={setExpiresAt} />}
            </div>
        </main>
    );
}
