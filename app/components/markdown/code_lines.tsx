/*
 * Shows code in two columns, one text with the line numbers and one with the code. Both are joined
 * with "\n" and inherit the same line height and `pre`, so each number stays level with its line,
 * and a long line scrolls within the code column instead of wrapping.
 */
import {useTheme} from '@/hooks/use_theme';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';
import {changeOpacity} from '@/utils/colors';

const getStyles = makeStyleSheetFromTheme(theme => ({
    lines: {display: 'flex', fontSize: 12, lineHeight: 18, whiteSpace: 'pre'},
    numbers: {
        flexShrink: 0,
        padding: '4px 6px',
        background: changeOpacity(theme.centerChannelColor, 0.05),
        color: secondaryText(theme),
        textAlign: 'center',
        userSelect: 'none',
    },
    manyNumbers: {textAlign: 'right'},
    code: {flex: 1, minWidth: 0, padding: '4px 8px', overflowX: 'auto'},
}));

/** Code beside the numbers of its lines. */
export function CodeLines({lines, className, codeStyle}: {lines: string[]; className?: string; codeStyle?: string}) {
    const styles = getStyles(useTheme());
    // Three lines give "1\n2\n3". From ten lines on the column is aligned to the right, so that
    // units stand below units.
    const numbers = lines.map((_line, index) => index + 1).join('\n');
    return (
        <span className={concatStyles(styles.lines, className)}>
            <span className={concatStyles(styles.numbers, lines.length > 9 && styles.manyNumbers)} aria-hidden>
                {numbers}
            </span>
            <code className={concatStyles(styles.code, codeStyle)}>{lines.join('\n')}</code>
        </span>
    );
}
