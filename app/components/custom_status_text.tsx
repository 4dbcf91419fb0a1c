/*
 * Wraps a text or other node in a span with the secondary text colour of the current theme. A
 * class name from the caller is added to that style and doesn't replace it.
 */
import type {ReactNode} from 'react';
import {useTheme} from '@/hooks/use_theme';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    text: {color: secondaryText(theme), fontSize: 17, lineHeight: 24},
}));

/** The text of a custom status, or how long one lasts. */
export function CustomStatusText({text, className}: {text: ReactNode; className?: string}) {
    const styles = getStyles(useTheme());
    return <span className={concatStyles(styles.text, className)}>{text}</span>;
}
