import type {ComponentProps} from 'react';
import {concatStyles} from '@/styles/class_names';

export interface PressProps extends Omit<ComponentProps<'button'>, 'onClick'> {
    onPress?: () => void;
    testID?: string;
}

interface ButtonProps extends PressProps {
    /** A screen has at most one `primary` button. */
    kind?: 'primary' | 'danger';
    /** Ignores presses while a request is running. Unlike `disabled`, this keeps the focus. */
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

/** A small button, which is highlighted with `aria-pressed` or `aria-selected`. */
export const Chip = ({onPress, className, testID, ...button}: PressProps) => (
    <button
        type="button"
        {...button}
        className={concatStyles('chip', className)}
        data-testid={testID}
        onClick={onPress}
    />
);
