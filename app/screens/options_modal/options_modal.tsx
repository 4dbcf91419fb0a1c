/*
 * Renders the options as rows above a backdrop, and closes the sheet from three places: the
 * backdrop, a row, and the `NAVIGATION_CLOSE_MODAL` event. The caller supplies the options with
 * their actions, and the sheet keeps no state. Labels are the React keys of the rows, so two
 * options in one sheet need different labels.
 */
import {useEffect, useEffectEvent} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {concatStyles} from '@/styles/class_names';
import styles from './options_modal.module.css';

/**
 * A bottom sheet with a list of options. It closes before the action of the pressed option runs. `onCancelPress` is
 * called after a tap beside the sheet, but not after Back. `subtitle` is shown only with a `title`.
 */
export function OptionsModal({title, subtitle, items, onCancelPress}: ScreenProps['OptionsModal']) {
    const text = useText();
    const componentId = useComponentId();
    // Names its own component, so the dismissal is aimed at this sheet and not at whatever is on
    // top.
    const close = () => dismissModal({componentId});
    const onCloseModal = useEffectEvent(close);
    // Subscribes once. The effect event calls the `close` of the latest render, and the return
    // value of `on` serves as the cleanup. `onCancelPress` is left out on this path.
    useEffect(() => AppEventEmitter.on('NAVIGATION_CLOSE_MODAL', () => onCloseModal()), []);
    return (
        <div className={styles.screen} data-slides>
            <button
                type="button"
                className={`backdrop ${styles.backdrop}`}
                tabIndex={-1}
                aria-label={text('mobile.share_extension.error_close')}
                onClick={() => {
                    // The callback is optional and runs while the sheet is still open.
                    onCancelPress?.();
                    close();
                }}
            />
            <div className={concatStyles('sheet on-raised', styles.sheet)}>
                {title && <h2 className={styles.title}>{title}</h2>}
                {title && subtitle && <p className={styles.subtitle}>{subtitle}</p>}
                {items.map(({text: label, icon, leading, isSelected, tone, action, testID}) => (
                    <Row
                        key={label}
                        icon={icon}
                        leading={leading}
                        trailing={isSelected && <OrvicIcon name="check" />}
                        aria-current={isSelected}
                        title={label}
                        // A picture in front says the same.
                        aria-label={label}
                        tone={tone}
                        testID={testID}
                        onPress={() => {
                            close();
                            // An option without an action just closes the sheet.
                            action?.();
                        }}
                    />
                ))}
            </div>
        </div>
    );
}
