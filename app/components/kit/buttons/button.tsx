import type {ComponentProps} from 'react';
import {concatStyles} from '@/styles/class_names';

export interface PressProps extends Omit<ComponentProps<'button'>, 'onClick'> {
    onPress?: () => void;
    testID?: string;
}

interface ButtonProps extends PressProps {
    /** Only one `primary` to a screen. */
    kind?: 'primary' | 'danger';
    /** It waits for an answer: it keeps its size, its words and the focus, and can't be pressed. */
    busy?: boolean;
}

export const Button = ({kind, busy = false, onPress, className, testID, ...button}: ButtonProps) => (
    <button
        type="button"
        {...button}
        className={concatStyles('button', kind && `button-${kind}`, className)}
        aria-busy={busy}
        aria-disabled={busy}
        data-testid={testID}
        onClick={event => {
            if (busy) {
                event.preventDefault();
            } else {
                onPress?.();
            }
        }}
    />
);

/** The small button. With `aria-pressed` or `aria-selected` it shows that it is chosen. */
export const Chip = ({onPress, className, testID, ...button}: PressProps) => (
    <button
        type="button"
        {...button}
        className={concatStyles('chip', className)}
        data-testid={testID}
        onClick={onPress}
    />
);
