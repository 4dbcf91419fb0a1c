/*
 * Draws a search input in a form, with a magnifier or back arrow in front and a button to clear it
 * behind. The text belongs to the parent: typing and clearing only report it through
 * `onChangeText`, and the field shows what comes back as `value`. Its one piece of state, `inUse`,
 * tells whether the focus is anywhere in the form. Focus events that bubble up from the input and
 * the buttons keep it current, and it decides on the arrow and on the room for `leftComponent`.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {type ReactNode, type Ref, type SyntheticEvent, useImperativeHandle, useRef, useState} from 'react';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {getKeyboardAppearanceFromTheme} from '@/styles/theme_colors';
import {changeOpacity} from '@/utils/colors';
import {OrvicIcon} from './orvic_icon';

interface Props {
    /**
     * The parent must pass back what `onChangeText` reports, or else typing has no effect.
     */
    value?: string;
    placeholder?: string;
    /** What the back arrow is called. */
    cancelTitle?: string;
    /** `cleared` when the user emptied the field with its button. */
    onChangeText?: (text: string, cleared?: true) => void;
    onSearchButtonPress?: (text: string) => void;
    /**
     * Reports the press and nothing more: the text stays until the parent changes `value`.
     */
    onCancelButtonPress?: () => void;
    /**
     * This and `onBlur` concern the form as a whole. Neither is called when the focus moves
     * between the input and its buttons.
     */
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
    /** It stands in a header bar. */
    inTitle?: boolean;
    autoFocus?: boolean;
    autoCapitalize?: 'none' | 'sentences' | 'words' | 'characters';
    /**
     * False disables the input only. The arrow and the clear button can still be pressed.
     */
    editable?: boolean;
    className?: string;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/**
 * The background is a faint tint of the text colour, so the same rule suits the content area and a
 * header bar. `inTitle` overrides both colours together.
 */
const fieldOn = (color: string) => ({background: changeOpacity(color, 0.08), color});

/**
 * The left part closes by shrinking its grid column from 1fr to 0fr. This needs `clip` with its
 * zero minimum width and hidden overflow, or else the content would hold the column open. The
 * leading icon is 44 px wide with a margin of -44, so it takes up no room, and the input starts
 * beneath it. The input's left padding of 44 keeps the text clear of the icon, so these three
 * numbers must change together.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    bar: {display: 'flex', alignItems: 'center', minWidth: 0},
    left: {display: 'grid', gridTemplateColumns: '1fr', transition: 'grid-template-columns 200ms, opacity 200ms'},
    away: {gridTemplateColumns: '0fr', opacity: 0, visibility: 'hidden'},
    clip: {minWidth: 0, overflow: 'hidden'},
    field: {
        ...fieldOn(theme.centerChannelColor),
        display: 'flex',
        flex: 1,
        alignItems: 'center',
        minWidth: 0,
        height: 44,
        borderRadius: 8,
        colorScheme: getKeyboardAppearanceFromTheme(theme),
    },
    inTitle: fieldOn(theme.sidebarHeaderTextColor),
    icon: {display: 'flex', flex: 'none', alignItems: 'center', justifyContent: 'center', width: 44, height: 44},
    button: {borderRadius: 8, '&:active': {opacity: 0.5}},
    // It lies on the field, so that a touch beside the glyph is one on the field.
    leading: {zIndex: 1, marginRight: -44, '&:not(button)': {pointerEvents: 'none'}},
    input: {
        flex: 1,
        minWidth: 0,
        height: '100%',
        paddingLeft: 44,
        outline: 'none',
        fontSize: 16,
        '&::placeholder': {color: 'inherit', opacity: 0.75},
        '&::-webkit-search-cancel-button': {display: 'none'},
    },
}));

/** The app's one search field. */
export function SearchBarField(props: Props) {
    const {value = '', leftComponent, showCancel = true, showArrow = false, editable = true, testID = ''} = props;
    const styles = getStyles(useTheme());
    const text = useText();
    const input = useRef<HTMLInputElement>(null);
    // Gives the parent the input element itself, while the component keeps a ref of its own for
    // the clear button.
    useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(props.ref, () => input.current);
    const [inUse, setInUse] = useState(false);
    // With the default props, an empty field without focus has the magnifier. Focus brings the
    // arrow, and once there is text the arrow stays after the focus has gone. `showArrow` wins
    // even if `showCancel` is false.
    const hasArrow = showArrow || (showCancel && (inUse || value !== ''));

    return (
        <search className={concatStyles(styles.bar, props.className)} data-testid={testID}>
            {leftComponent && (
                <div className={concatStyles(styles.left, inUse && styles.away)}>
                    <div className={styles.clip}>{leftComponent}</div>
                </div>
            )}
            <form
                className={concatStyles(styles.field, props.inTitle && styles.inTitle)}
                onSubmit={event => {
                    // Keeps the browser from submitting the form itself, which would load a page.
                    event.preventDefault();
                    if (!props.keyboardShouldPersist) {
                        dismissKeyboard();
                    }
                    // Passes on the text as the parent last set it, even if that is empty.
                    props.onSearchButtonPress?.(value);
                }}
                onFocus={() => {
                    // React's focus event bubbles, so this also runs when the focus moves from the
                    // input to a button. The check limits `onFocus` to one call until the focus
                    // has left the form.
                    if (!inUse) {
                        setInUse(true);
                        props.onFocus?.();
                    }
                }}
                onBlur={event => {
                    // The focus may go on to the buttons, which would vanish under the finger.
                    if (!event.currentTarget.contains(event.relatedTarget)) {
                        // Also reached when nothing else takes the focus: `relatedTarget` is then
                        // null, and `contains(null)` is false.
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
                            // If the button has the focus, this takes it out of the form, so
                            // `inUse` is reset and `onBlur` runs before the parent hears of the
                            // press.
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
                    // biome-ignore lint/a11y/noAutofocus: screens that are opened to search ask for it.
                    autoFocus={props.autoFocus}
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
                            // The clear button vanishes once the text is empty, and the focus
                            // would be lost with it. Moving it to the input keeps it within the
                            // form, so the field stays in use and the user can type on.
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
