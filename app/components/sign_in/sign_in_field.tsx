import type {ComponentProps} from 'react';
import {Field} from '@/components/kit/fields/field';

/** An uncontrolled field of a sign-in form, so that a password exists only in the input element. */
export const SignInField = (props: ComponentProps<typeof Field>) => (
    <Field autoCapitalize="none" autoCorrect="off" spellCheck="false" {...props} />
);
