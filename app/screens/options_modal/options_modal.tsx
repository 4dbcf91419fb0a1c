import {useEffect, useEffectEvent} from 'react';
import {OrvicIcon} from '@/components/orvic_icon';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {createStyleSheet} from '@/styles/style_sheet';

const styles = createStyleSheet({
    screen: {
        position: 'absolute',
        inset: 0,
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'flex-end',
        overflow: 'clip',
    },
    backdrop: {
        position: 'absolute',
        inset: 0,
        width: '100%',
        background: 'rgba(0, 0, 0, 0.5)',
        cursor: 'default',
        transition: 'opacity 200ms',
        '@starting-style': {opacity: 0},
        '[data-leaving] &': {opacity: 0},
    },
    // Taps beside the rows go through to the backdrop.
    box: {
        position: 'relative',
        width: '100%',
        maxWidth: 450,
        maxHeight: 'calc(100% - var(--inset-top) - 56px)',
        padding: '10px 0 calc(25px + var(--inset-bottom))',
        overflowY: 'auto',
        borderRadius: '12px 12px 0 0',
        background: '#fff',
        color: '#3D3C40',
        pointerEvents: 'none',
        transition: 'translate 200ms cubic-bezier(0.2, 0.8, 0.2, 1)',
        '@starting-style': {translate: '0 100%'},
        '[data-leaving] &': {translate: '0 100%'},
    },
    title: {padding: '10px 20px', fontSize: 24, fontWeight: 600, lineHeight: 32, '&:has(+ p)': {paddingBottom: 0}},
    subtitle: {padding: '0 20px 10px', color: 'rgba(61, 60, 64, 0.64)'},
    row: {
        display: 'flex',
        alignItems: 'center',
        gap: 10,
        width: '100%',
        padding: '10px 20px',
        pointerEvents: 'auto',
        '&:active': {opacity: 0.5},
    },
    icon: {display: 'flex', color: 'rgba(61, 60, 64, 0.64)'},
});

/** The action runs while the sheet leaves. */
const HEAD_START = 100;

/** A sheet of options to choose from. */
export function OptionsModal({title, subtitle, items, onCancelPress}: ScreenProps['OptionsModal']) {
    const text = useText();
    const componentId = useComponentId();
    const close = () => dismissModal({componentId});
    const onCloseModal = useEffectEvent(close);
    useEffect(() => AppEventEmitter.on('NAVIGATION_CLOSE_MODAL', () => onCloseModal()), []);
    return (
        <div className={styles.screen} data-slides>
            <button
                type="button"
                className={styles.backdrop}
                tabIndex={-1}
                aria-label={text('mobile.share_extension.error_close')}
                onClick={() => {
                    onCancelPress?.();
                    close();
                }}
            />
            <div className={styles.box}>
                {title && <h2 className={styles.title}>{title}</h2>}
                {title && subtitle && <p className={styles.subtitle}>{subtitle}</p>}
                {items.map(({text: label, icon, iconStyle, textStyle, action, testID}) => (
                    <button
                        key={label}
                        type="button"
                        className={styles.row}
                        style={textStyle}
                        data-testid={testID}
                        onClick={() => {
                            close();
                            setTimeout(() => action?.(), HEAD_START);
                        }}
                    >
                        {icon && (
                            <span className={styles.icon} style={iconStyle}>
                                <OrvicIcon name={icon} />
                            </span>
                        )}
                        {label}
                    </button>
                ))}
            </div>
        </div>
    );
}
