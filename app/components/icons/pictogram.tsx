import type {CSSProperties} from 'react';
import {concatStyles} from '@/styles/class_names';

export interface PictogramProps {
    /** The width and height in pixels, by default 24. */
    size?: number;
    color?: string;
    className?: string;
    style?: CSSProperties;
    testID?: string;
}

/**
 * Renders an outline with a view box of 24 by 24, by default in the text colour. It is hidden from screen readers, so
 * the element around it needs a name.
 */
export const Pictogram = ({outline, size, color, className, style, testID}: PictogramProps & {outline: string}) => (
    <svg
        viewBox="0 0 24 24"
        className={concatStyles('icon', className)}
        style={{width: size, height: size, fill: color, ...style}}
        data-testid={testID}
        aria-hidden
    >
        <path d={outline} />
    </svg>
);
