import type {ComponentProps} from 'react';
import {FeedbackTouchable} from './feedback_touchable';

interface Props extends ComponentProps<typeof FeedbackTouchable> {
    touchable: boolean;
}

/** Makes its child pressable, or leaves it as it is. */
export const ConditionalTouchable = ({touchable, children, ...rest}: Props) =>
    touchable ? (
        <FeedbackTouchable type="opacity" {...rest}>
            {children}
        </FeedbackTouchable>
    ) : (
        children
    );
