import {CodeLines} from '@/components/markdown/code_lines';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {useTheme} from '@/hooks/use_theme';
import type {ScreenProps} from '@/navigation/screens';
import {getMarkdownTextStyles} from '@/styles/markdown_styles';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';

const getStyles = makeStyleSheetFromTheme(theme => ({
    screen: {
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        padding: '0 var(--inset-right) var(--inset-bottom) var(--inset-left)',
        overflowY: 'auto',
        background: theme.centerChannelBg,
        color: theme.centerChannelColor,
        userSelect: 'text',
    },
    lines: {flex: '1 0 auto'},
}));

/** All of some code, of which a message shows the first lines. */
export function Code({content}: ScreenProps['Code']) {
    const theme = useTheme();
    const styles = getStyles(theme);
    return (
        <div className={styles.screen}>
            <ThemedStatusBar />
            <CodeLines
                lines={content.split('\n')}
                className={styles.lines}
                codeStyle={getMarkdownTextStyles(theme).codeBlock}
            />
        </div>
    );
}
