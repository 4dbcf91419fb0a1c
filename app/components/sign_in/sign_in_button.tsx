import type {ComponentProps} from 'react';
import {Button} from '@/components/kit/buttons/button';

/** Colours that a server may give its buttons. */
export interface ButtonColors {
    background?: string;
    border?: string;
    text?: string;
}

interface Props extends Omit<ComponentProps<typeof Button>, 'style' | 'kind'> {
    colors?: ButtonColors;
}

/** What a sign-in screen is there to do. */
export const SignInButton = ({colors = {}, ...button}: Props) => (
    <Button
        type="submit"
        {...button}
        kind="primary"
        // Longhands, since a server's text must not become anything but a colour.
        style={{
            backgroundColor: colors.background || undefined,
            borderColor: colors.border || undefined,
            borderStyle: colors.border ? 'solid' : undefined,
            borderWidth: colors.border ? 1 : undefined,
            color: colors.text || undefined,
        }}
    />
);
