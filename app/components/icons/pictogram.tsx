import type {CSSProperties} from 'react';
import {concatStyles} from '@/styles/class_names';

export interface PictogramLook {
    /** In pixels, both ways; 24 when left out. */
    size?: number;
    color?: string;
    className?: string;
    style?: CSSProperties;
    testID?: string;
}

/**
 * An outline in a box of 24 by 24, in the colour of the text around it. It says nothing to a screen reader: what it
 * stands in does.
 */
export const Pictogram = ({outline, size, color, className, style, testID}: PictogramLook & {outline: string}) => (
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
