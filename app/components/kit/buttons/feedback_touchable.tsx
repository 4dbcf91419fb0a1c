import {type AriaAttributes, type FocusEvent, type KeyboardEvent, type ReactNode, useId, useState} from 'react';
import {type PressOptions, usePress} from '@/hooks/use_press';
import {concatStyles} from '@/styles/class_names';

interface Props extends PressOptions, AriaAttributes {
    /** The feedback to a press: `opacity` fades the content, `native` tints the background. */
    type?: 'opacity' | 'native' | 'none';
    /**
     * Renders a `div` with the role "article" for content with buttons or links, which HTML doesn't allow inside a
     * button. Enter then counts as a tap, and Space as a long press. Screen readers read the whole content while it has
     * the focus, and otherwise its parts.
     */
    container?: boolean;
    disabled?: boolean;
    className?: string;
    /**
     * Adds a button with this name for screen readers and the keyboard, which does the same as a long press. Only for
     * containers.
     */
    longPressLabel?: string;
    testID?: string;
    children: ReactNode;
}

/** An area that handles taps and long presses. */
export function FeedbackTouchable({
    type = 'none',
    container = false,
    disabled = false,
    onPress,
    onLongPress,
    delayLongPress,
    className,
    longPressLabel,
    testID,
    children,
    ...aria
}: Props) {
    const id = useId();
    const [isFocused, setFocused] = useState(false);
    const press = usePress({onPress, onLongPress, delayLongPress});
    const Element = container ? 'div' : 'button';
    const own = container
        ? {
              role: 'article',
              id,
              'aria-labelledby': isFocused ? id : undefined,
              tabIndex: disabled ? undefined : 0,
              onFocus: ({target, currentTarget}: FocusEvent) => setFocused(target === currentTarget),
              onBlur: () => setFocused(false),
              onKeyDown: (event: KeyboardEvent) => {
                  // Not every keyboard has a menu key.
                  const run = event.key === ' ' ? onLongPress : event.key === 'Enter' && onPress;
                  if (run && event.target === event.currentTarget && !disabled) {
                      event.preventDefault();
                      run();
                  }
              },
          }
        : {type: 'button', disabled};
    return (
        <Element
            {...aria}
            {...(own as object)}
            {...(!disabled && press)}
            className={concatStyles('touchable', type !== 'none' && `touchable-${type}`, className)}
            data-testid={testID}
        >
            {children}
            {longPressLabel && (
                <button
                    type="button"
                    className="visible-on-focus long-press"
                    aria-label={longPressLabel}
                    onClick={onLongPress}
                />
            )}
        </Element>
    );
}
