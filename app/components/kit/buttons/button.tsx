import type {ComponentProps} from 'react';
import {concatStyles} from '@/styles/class_names';

export interface PressProps extends Omit<ComponentProps<'button'>, 'onClick'> {
    onPress?: () => void;
    testID?: string;
}

interface ButtonProps extends PressProps {
    /** A screen has at most one `primary` button. */
    kind?: 'primary' | 'danger';
    busy?: boolean;
}

/** A button. While it is `busy` with a request, it ignores presses but, unlike a disabled one, keeps the focus. */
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
