import {dismissKeyboard} from '@platform/keyboard';
import {focusWhenUncovered} from '@platform/text_boxes';
import {
    type FocusEvent,
    type KeyboardEvent,
    type MouseEvent,
    type ReactNode,
    type Ref,
    type SyntheticEvent,
    useEffect,
    useImperativeHandle,
    useReducer,
    useRef,
    useState,
} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useDidUpdate} from '@/hooks/use_did_update';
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
    /** Called for the back arrow, which doesn't clear the text. */
    onCancelButtonPress?: () => void;
    onFocus?: () => void;
    onBlur?: () => void;
    /** Called for a tap on the input, but not when the keyboard moves the focus there. */
    onPress?: () => void;
    onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
    onSelectionChange?: (event: SyntheticEvent<HTMLInputElement>) => void;
    /** Shown left of the field while the field doesn't have the focus. */
    leftComponent?: ReactNode;
    /** Replaces the magnifier by a back arrow while the field has the focus or a text. True by default. */
    showCancel?: boolean;
    /** Always shows the back arrow. */
    showArrow?: boolean;
    /** Keeps the keyboard open after a press on its search key. */
    keyboardShouldPersist?: boolean;
    /** Focuses the field when it appears. With "quietly", only if that doesn't open the on-screen keyboard. */
    autoFocus?: boolean | 'quietly';
    /** Whether the field gets the keys that are pressed elsewhere on the screen. */
    isTextBox?: boolean;
    autoCapitalize?: 'none' | 'sentences' | 'words' | 'characters';
    editable?: boolean;
    className?: string;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

interface FieldButtonProps {
    label: string;
    className?: string;
    onClick: (event: MouseEvent<HTMLButtonElement>) => void;
    testID: string;
    /** The icon. */
    children: ReactNode;
}

/**
 * A tap leaves the focus in the input. Otherwise the input loses it before the click, as Safari doesn't focus buttons,
 * and the back arrow of an empty field disappears too early.
 */
const FieldButton = ({label, className, onClick, testID, children}: FieldButtonProps) => (
    <button
        type="button"
        className={concatStyles(styles.icon, styles.button, className)}
        aria-label={label}
        data-testid={testID}
        onMouseDown={event => event.preventDefault()}
        onClick={onClick}
    >
        {children}
    </button>
);

/** Tells whether the focus is inside the element that gets the event handlers. */
function useFocusWithin({onFocus, onBlur}: Pick<Props, 'onFocus' | 'onBlur'>) {
    const [isFocused, setFocused] = useState(false);
    const focusHandlers = {
        onFocus() {
            if (!isFocused) {
                setFocused(true);
                onFocus?.();
            }
        },
        onBlur({currentTarget, relatedTarget}: FocusEvent) {
            // The Tab key may move the focus to the back arrow, which would disappear otherwise.
            if (!currentTarget.contains(relatedTarget)) {
                setFocused(false);
                onBlur?.();
            }
        },
    };
    return {isFocused, focusHandlers};
}

/** A field for a search term. A back arrow can take the place of the magnifier. */
export function SearchBarField(props: Props) {
    const {value = '', leftComponent, showCancel = true, showArrow = false, editable = true, testID = ''} = props;
    const {autoFocus} = props;
    const text = useText();
    const input = useRef<HTMLInputElement>(null);
    useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(props.ref, () => input.current);
    useEffect(() => {
        if (autoFocus === 'quietly') {
            return focusWhenUncovered(input.current);
        }
        if (autoFocus) {
            input.current?.focus();
        }
        return undefined;
    }, [autoFocus]);
    const {isFocused, focusHandlers} = useFocusWithin(props);
    // Undo in another field would make Chromium also undo the typing of an ended search, and move the focus here. A new
    // key replaces the input by one that has nothing to undo.
    const [inputKey, replaceInput] = useReducer(key => key + 1, 0);
    useDidUpdate(() => {
        if (value === '' && document.activeElement !== input.current) {
            replaceInput();
        }
    }, [value]);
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
                {...focusHandlers}
            >
                {hasArrow ? (
                    <FieldButton
                        label={props.cancelTitle ?? text('mobile.post.cancel')}
                        className={styles.leading}
                        onClick={({currentTarget}) => {
                            input.current?.blur();
                            // Has the focus if it was reached by keyboard.
                            currentTarget.blur();
                            props.onCancelButtonPress?.();
                        }}
                        testID={`${testID}.search.cancel.button`}
                    >
                        <OrvicIcon name="arrow-left" />
                    </FieldButton>
                ) : (
                    <span className={concatStyles(styles.icon, styles.leading)}>
                        <OrvicIcon name="magnify" />
                    </span>
                )}
                <input
                    key={inputKey}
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
                    data-text-box={props.isTextBox}
                    data-testid={`${testID}.search.input`}
                    onChange={event => props.onChangeText?.(event.target.value)}
                    onClick={props.onPress}
                    onKeyDown={props.onKeyDown}
                    onSelect={props.onSelectionChange}
                />
                {value !== '' && (
                    <FieldButton
                        label={text('search_bar.clear')}
                        onClick={() => {
                            input.current?.focus();
                            props.onChangeText?.('', true);
                        }}
                        testID={`${testID}.search.clear.button`}
                    >
                        <OrvicIcon name="close" size={20} />
                    </FieldButton>
                )}
            </form>
        </search>
    );
}
