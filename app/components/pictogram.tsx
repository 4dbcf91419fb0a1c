import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

export interface PictogramLook {
    /** In pixels, both ways. */
    size?: number;
    color?: string;
    className?: string;
    testID?: string;
}

const styles = createStyleSheet({pictogram: {flexShrink: 0}});

/**
 * An outline in a box of 24 by 24, in the colour of the text around it. It says nothing to a screen reader: what it
 * stands in does.
 */
export const Pictogram = ({
    outline,
    size = 24,
    color = 'currentColor',
    className,
    testID,
}: PictogramLook & {outline: string}) => (
    <svg
        viewBox="0 0 24 24"
        width={size}
        height={size}
        fill={color}
        className={concatStyles(styles.pictogram, className)}
        data-testid={testID}
        aria-hidden
    >
        <path d={outline} />
    </svg>
);
