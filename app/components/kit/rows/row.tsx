import type {AriaAttributes, ReactNode} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {type PressOptions, usePress} from '@/hooks/use_press';
import {concatStyles} from '@/styles/class_names';

export interface RowText {
    icon?: GlyphName;
    /** A picture, an emoji or a status in place of an icon. */
    leading?: ReactNode;
    title: ReactNode;
    /** A second line. */
    description?: ReactNode;
    /** The current choice or a count. */
    value?: ReactNode;
    /** Shown at the end: a badge or an icon. */
    trailing?: ReactNode;
}

interface Props extends RowText, PressOptions, AriaAttributes {
    /** `danger` for destructive actions, `accent` for links that leave the app. */
    tone?: 'danger' | 'accent';
    /** Only for buttons. */
    disabled?: boolean;
    role?: 'menuitem' | 'option' | 'tab';
    className?: string;
    id?: string;
    testID?: string;
}

/**
 * The content of a row. With a `leading` element, the title is a name and is cut off after one line. Other titles wrap.
 */
export const RowContent = ({icon, leading, title, description, value, trailing}: RowText) => (
    <>
        {icon && <OrvicIcon name={icon} />}
        {leading}
        <span className="row-text">
            <span className={leading ? 'line' : undefined}>{title}</span>
            {value !== undefined && <span className="row-value line">{value}</span>}
            {description && <small>{description}</small>}
        </span>
        {trailing}
    </>
);

/** A row of a list, a menu or a sheet. It is a button with `onPress` or `onLongPress`, and otherwise plain text. */
export function Row(props: Props) {
    const {icon, leading, title, description, value, trailing, tone, disabled, className, testID, ...rest} = props;
    const {onPress, onLongPress, delayLongPress, ...aria} = rest;
    const press = usePress({onPress, onLongPress, delayLongPress});
    const common = {
        ...aria,
        className: concatStyles('row', tone && `row-${tone}`, className),
        'data-testid': testID,
        children: <RowContent {...{icon, leading, title, description, value, trailing}} />,
    };
    return onPress || onLongPress ? (
        <button type="button" disabled={disabled} {...common} {...press} />
    ) : (
        <div {...common} />
    );
}

/** The header above a group of rows. */
export const SectionHeader = ({children}: {children: ReactNode}) => <h2 className="heading">{children}</h2>;
