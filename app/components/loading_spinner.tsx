/*
 * Draws a turning quarter arc over a faint full circle, centred in the space around it, and
 * presents it to screen readers as a progress bar with a translated label. The SVG itself is
 * hidden from them, so that only the label is read.
 */
import {useText} from '@/i18n/use_text';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

interface Props {
    size?: 'small' | 'large';
    /** That of the text around it when left out. */
    color?: string;
    /**
     * Goes on the turning SVG, not on the container around it.
     */
    className?: string;
    testID?: string;
}

const styles = createStyleSheet({
    container: {display: 'flex', flex: 1, alignItems: 'center', justifyContent: 'center', height: '100%'},
    spinner: {animation: 'turn 800ms linear infinite'},
});

/**
 * The view box stays at 24 units, so the stroke of 2.5 units is about 2.1 pixels wide at 20 and
 * 3.75 at 36.
 */
const PIXELS = {small: 20, large: 36};

export function LoadingSpinner({size = 'large', color = 'currentColor', className, testID}: Props) {
    const text = useText();
    return (
        <span role="progressbar" aria-label={text('mobile.loading')} className={styles.container} data-testid={testID}>
            <svg
                viewBox="0 0 24 24"
                width={PIXELS[size]}
                height={PIXELS[size]}
                fill="none"
                stroke={color}
                strokeWidth={2.5}
                strokeLinecap="round"
                className={concatStyles(styles.spinner, className)}
                aria-hidden
            >
                <circle cx={12} cy={12} r={10} opacity={0.2} />
                <path d="M12 2a10 10 0 0 1 10 10" />
            </svg>
        </span>
    );
}
