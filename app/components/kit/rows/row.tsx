import type {AriaAttributes, ReactNode} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {type PressOptions, usePress} from '@/hooks/use_press';
import {concatStyles} from '@/styles/class_names';

export interface RowText {
    icon?: GlyphName;
    /** In the pictogram's place: a picture, an emoji, a status. */
    leading?: ReactNode;
    title: ReactNode;
    /** The second line. */
    description?: ReactNode;
    /** What is chosen now, or how many there are. */
    value?: ReactNode;
    /** At the end: a badge, a pictogram. */
    trailing?: ReactNode;
}

interface Props extends RowText, PressOptions, AriaAttributes {
    /** `danger` for what destroys or leaves, `accent` for what leads out. */
    tone?: 'danger' | 'accent';
    /** Makes it a link. With `onPress`, that opens it. */
    href?: string;
    disabled?: boolean;
    role?: 'menuitem' | 'option' | 'tab';
    className?: string;
    id?: string;
    testID?: string;
}

/** What a row of any kind holds. What follows a picture is a name, and stays on one line; other titles are read whole. */
export const RowContent = ({icon, leading, title, description, value, trailing}: RowText) => (
    <>
        {icon && <OrvicIcon name={icon} />}
        {leading}
        <span className="row-text">
            <span className={leading ? 'line' : undefined}>{title}</span>
            {description && <small>{description}</small>}
        </span>
        {value !== undefined && <span className="row-value line">{value}</span>}
        {trailing}
    </>
);

/** A row of a list, a menu or a sheet: a link, a button, or only words. */
export function Row(props: Props) {
    const {icon, leading, title, description, value, trailing, tone, href, disabled, className, testID, ...rest} =
        props;
    const {onPress, onLongPress, delayLongPress, ...aria} = rest;
    const press = usePress({onPress, onLongPress, delayLongPress});
    const common = {
        ...aria,
        className: concatStyles('row', tone && `row-${tone}`, className),
        'data-testid': testID,
        children: <RowContent {...{icon, leading, title, description, value, trailing}} />,
    };
    if (href !== undefined) {
        return (
            <a
                {...common}
                {...press}
                href={href}
                onClick={event => {
                    if (onPress) {
                        event.preventDefault();
                        press.onClick?.(event);
                    }
                }}
            />
        );
    }
    return onPress || onLongPress ? (
        <button type="button" disabled={disabled} {...common} {...press} />
    ) : (
        <div {...common} />
    );
}

/** Stands over the rows that belong together. */
export const SectionHeader = ({children, testID}: {children: ReactNode; testID?: string}) => (
    <h2 className="heading" data-testid={testID}>
        {children}
    </h2>
);
