/*
 * Renders a native button around an icon, passing other attributes through, so a caller can
 * replace the default `type`, while `onPress` becomes the click handler.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {concatStyles} from '@/styles/class_names';
import type {PressProps} from './button';

interface Props extends PressProps {
    icon: GlyphName;
    /**
     * Rendered as hidden text instead of an `aria-label`, so any text in `children` is read as
     * part of the name too.
     */
    label: string;
}

/** A button with an icon. `label` is its name for screen readers. */
export const IconButton = ({icon, label, onPress, className, testID, children, ...button}: Props) => (
    <button
        type="button"
        {...button}
        className={concatStyles('icon-button', className)}
        data-testid={testID}
        onClick={onPress}
    >
        <OrvicIcon name={icon} />
        <span className="visually-hidden">{label}</span>
        {children}
    </button>
);
