import type {ComponentProps} from 'react';
import {Field} from '@/components/kit/fields/field';

/** A field of a sign-in form. What is typed stays in it: nothing else holds a password. */
export const SignInField = (props: ComponentProps<typeof Field>) => (
    <Field autoCapitalize="none" autoCorrect="off" spellCheck="false" {...props} />
);
