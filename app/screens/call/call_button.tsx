/*
 * Draws a button for the call screen, with an icon in a disc and the label as visible text, which
 * also names it for screen readers.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import type {PressProps} from '@/components/kit/buttons/button';
import {concatStyles} from '@/styles/class_names';
import styles from './call.module.css';

/**
 * Remaining press props, such as `disabled`, are spread onto the button element before the class,
 * test id and handler.
 */
interface Props extends PressProps {
    icon: GlyphName;
    label: string;
}

/** A round button with its label below. */
export const CallButton = ({icon, label, onPress, className, testID, ...button}: Props) => (
    <button
        type="button"
        {...button}
        className={concatStyles(styles.button, className)}
        data-testid={testID}
        onClick={onPress}
    >
        <span className={styles.disc}>
            <OrvicIcon name={icon} />
        </span>
        {label}
    </button>
);
