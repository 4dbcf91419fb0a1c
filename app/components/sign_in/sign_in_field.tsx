import type {ComponentProps} from 'react';
import {Field} from '@/components/kit/fields/field';

/**
 * A field of a sign-in form, without automatic corrections. Pass no `value` for a password, so that it exists only in
 * the input element.
 */
export const SignInField = (props: ComponentProps<typeof Field>) => (
    <Field autoCapitalize="none" autoCorrect="off" spellCheck="false" {...props} />
);
