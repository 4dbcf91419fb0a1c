import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, type SyntheticEvent, useImperativeHandle, useRef, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './search_bar_field.module.css';

interface Props {
    value?: string;
    placeholder?: string;
    /** What the back arrow is called. */
    cancelTitle?: string;
    /** `cleared` when the user emptied the field with its button. */
    onChangeText?: (text: string, cleared?: true) => void;
    onSearchButtonPress?: (text: string) => void;
    onCancelButtonPress?: () => void;
    onFocus?: () => void;
    onBlur?: () => void;
    onSelectionChange?: (event: SyntheticEvent<HTMLInputElement>) => void;
    /** Makes room for the field while that has the focus. */
    leftComponent?: ReactNode;
    /** A back arrow takes the magnifier's place while the field is in use. */
    showCancel?: boolean;
    /** A back arrow stands there all the time. */
    showArrow?: boolean;
    /** The keyboard stays open when its search key is pressed. */
    keyboardShouldPersist?: boolean;
    autoCapitalize?: 'none' | 'sentences' | 'words' | 'characters';
    editable?: boolean;
    className?: string;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/** The app's one search field. */
export function SearchBarField(props: Props) {
    const {value = '', leftComponent, showCancel = true, showArrow = false, editable = true, testID = ''} = props;
    const text = useText();
    const input = useRef<HTMLInputElement>(null);
    useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(props.ref, () => input.current);
    const [inUse, setInUse] = useState(false);
    const hasArrow = showArrow || (showCancel && (inUse || value !== ''));

    return (
        <search className={concatStyles(styles.bar, props.className)} data-testid={testID}>
            {leftComponent && (
                <div className={concatStyles(styles.left, inUse && styles.away)}>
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
                    if (!inUse) {
                        setInUse(true);
                        props.onFocus?.();
                    }
                }}
                onBlur={event => {
                    // The focus may go on to the buttons, which would vanish under the finger.
                    if (!event.currentTarget.contains(event.relatedTarget)) {
                        setInUse(false);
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
