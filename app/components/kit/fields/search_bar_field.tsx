import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, type SyntheticEvent, useImperativeHandle, useRef, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './search_bar_field.module.css';

interface Props {
    value?: string;
    placeholder?: string;
    /** The name of the back arrow for screen readers. */
    cancelTitle?: string;
    /** `cleared` is set if the user pressed the clear button. */
    onChangeText?: (text: string, cleared?: true) => void;
    onSearchButtonPress?: (text: string) => void;
    onCancelButtonPress?: () => void;
    onFocus?: () => void;
    onBlur?: () => void;
    onSelectionChange?: (event: SyntheticEvent<HTMLInputElement>) => void;
    /** Shown left of the field while the field doesn't have the focus. */
    leftComponent?: ReactNode;
    /** Replaces the magnifier by a back arrow while the field has the focus or a text. */
    showCancel?: boolean;
    /** Always shows the back arrow. */
    showArrow?: boolean;
    /** Keeps the keyboard open after a press on its search key. */
    keyboardShouldPersist?: boolean;
    autoCapitalize?: 'none' | 'sentences' | 'words' | 'characters';
    editable?: boolean;
    className?: string;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

export function SearchBarField(props: Props) {
    const {value = '', leftComponent, showCancel = true, showArrow = false, editable = true, testID = ''} = props;
    const text = useText();
    const input = useRef<HTMLInputElement>(null);
    useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(props.ref, () => input.current);
    const [isFocused, setFocused] = useState(false);
    const hasArrow = showArrow || (showCancel && (isFocused || value !== ''));

    return (
        <search className={concatStyles(styles.bar, props.className)} data-testid={testID}>
            {leftComponent && (
                <div className={concatStyles(styles.left, isFocused && styles.collapsed)}>
                    <div className={styles.clip}>{leftComponent}</div>
                </div>
            )}
            <form
                className={concatStyles('field search', styles.field)}
                onSubmit={event => {
                    event.preventDefault();
                    if (!props.keyboardShouldPersist) {
                        dismissKeyboard();
                    }
                    props.onSearchButtonPress?.(value);
                }}
                onFocus={() => {
                    if (!isFocused) {
                        setFocused(true);
                        props.onFocus?.();
                    }
                }}
                onBlur={event => {
                    // The focus may move to a button of the field, which would disappear before the press ends.
                    if (!event.currentTarget.contains(event.relatedTarget)) {
                        setFocused(false);
                        props.onBlur?.();
                    }
                }}
            >
                {hasArrow ? (
                    <button
                        type="button"
                        className={concatStyles(styles.icon, styles.button, styles.leading)}
                        aria-label={props.cancelTitle ?? text('mobile.post.cancel')}
                        data-testid={`${testID}.search.cancel.button`}
                        onClick={event => {
                            event.currentTarget.blur();
                            props.onCancelButtonPress?.();
                        }}
                    >
                        <OrvicIcon name="arrow-left" />
                    </button>
                ) : (
                    <span className={concatStyles(styles.icon, styles.leading)}>
                        <OrvicIcon name="magnify" />
                    </span>
                )}
                <input
                    ref={input}
                    type="search"
                    enterKeyHint="search"
                    autoComplete="off"
                    autoCorrect="off"
                    className={styles.input}
                    value={value}
                    placeholder={props.placeholder ?? text('search_bar.search')}
                    autoCapitalize={props.autoCapitalize}
                    disabled={!editable}
                    data-testid={`${testID}.search.input`}
                    onChange={event => props.onChangeText?.(event.target.value)}
                    onSelect={props.onSelectionChange}
                />
                {value !== '' && (
                    <button
                        type="button"
                        className={concatStyles(styles.icon, styles.button)}
                        aria-label={text('search_bar.clear')}
                        data-testid={`${testID}.search.clear.button`}
                        onClick={() => {
                            input.current?.focus();
                            props.onChangeText?.('', true);
                        }}
                    >
                        <OrvicIcon name="close" size={20} />
                    </button>
                )}
            </form>
        </search>
    );
}
