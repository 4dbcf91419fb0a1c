import type {ComponentProps} from 'react';
import {Button} from '@/components/kit/buttons/button';

/** The button colours from the server's configuration. */
export interface ButtonColors {
    background?: string;
    border?: string;
    text?: string;
}

interface Props extends Omit<ComponentProps<typeof Button>, 'style' | 'kind'> {
    colors?: ButtonColors;
}

/** The main button of a sign-in screen. Submits the form, unless `type` is "button". */
export const SignInButton = ({colors = {}, ...button}: Props) => (
    <Button
        type="submit"
        {...button}
        kind="primary"
        // Longhand properties accept only colours, so a value from the server can't set anything else.
        style={{
            backgroundColor: colors.background || undefined,
            borderColor: colors.border || undefined,
            borderStyle: colors.border ? 'solid' : undefined,
            borderWidth: colors.border ? 1 : undefined,
            color: colors.text || undefined,
        }}
    />
);
