import {type ComponentProps, useContext} from 'react';
import {Field} from '@/components/kit/fields/field';
import {ErrorId} from './sign_in_screen';

/**
 * A field of a sign-in form, without automatic corrections. Screen readers read the error of the screen after its name.
 * Pass no `value` for a password, so that it exists only in the input element.
 */
export const SignInField = (props: ComponentProps<typeof Field>) => (
    <Field
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck="false"
        aria-describedby={useContext(ErrorId)}
        {...props}
    />
);
