/*
 * Shows up to four lines of code in a bordered box, with a count of the lines left out and the
 * language in a corner. The colours come from the theme, so the styles are looked up in each
 * render. A tap hands the whole code to the `Code` screen, and a long press offers all of it for
 * copying.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {FeedbackTouchable} from '@/components/feedback_touchable';
import {IntlText} from '@/components/intl_text';
import {useSinglePress} from '@/hooks/use_single_press';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import {getDisplayNameForLanguage} from '@/model/posts/code_languages';
import {offerCopy} from '@/navigation/copy_menu';
import {goToScreen} from '@/navigation/helpers';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText, separator} from '@/styles/theme_colors';
import {changeOpacity} from '@/utils/colors';
import {CodeLines} from './code_lines';

const MAX_LINES = 4;

/**
 * The language lies over the top right corner of the code, which is why `preview` is positioned.
 * Its inset shadow of 100 pixels is large enough to cover the label, and so tints it on top of the
 * background colour.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    preview: {
        position: 'relative',
        display: 'block',
        width: '100%',
        margin: '6px 0',
        overflow: 'clip',
        border: `1px solid ${changeOpacity(theme.centerChannelColor, 0.15)}`,
        borderRadius: 3,
    },
    more: {display: 'block', padding: '0 8px 4px', color: secondaryText(theme), fontSize: 12, lineHeight: 18},
    language: {
        position: 'absolute',
        top: 0,
        right: 0,
        padding: '0 6px',
        background: theme.centerChannelBg,
        boxShadow: `inset 0 0 0 100px ${separator(theme)}`,
        fontSize: 12,
        lineHeight: 18,
    },
}));

interface Props {
    content: string;
    language?: string;
    /**
     * Applies to the code only, not to the language or the count below.
     */
    textStyle?: string;
}

/** The first lines of some code. A tap shows all of it. */
export function MarkdownCodeBlock({content, language = '', textStyle}: Props) {
    const text = useText();
    const styles = getStyles(useTheme());
    const once = useSinglePress();
    // Even empty content gives one line. With exactly four lines nothing is cut and no count
    // appears; with seven, the count is 7 - 4 = 3.
    const lines = content.split('\n');
    const languageName = getDisplayNameForLanguage(language);

    // Dismisses the keyboard before the screen changes, which waits for the next animation frame.
    // The title is translated at the time of the tap, and names the language only if there is a
    // display name for it.
    const open = () => {
        const title = languageName
            ? text('mobile.routes.code', {language: languageName})
            : text('mobile.routes.code.noLanguage');
        dismissKeyboard();
        requestAnimationFrame(() => goToScreen('Code', title, {content}));
    };
    return (
        <FeedbackTouchable
            type="opacity"
            className={styles.preview}
            onPress={() => once(open)}
            onLongPress={() => offerCopy(text, 'mobile.markdown.code.copy_code', content)}
        >
            <CodeLines lines={lines.slice(0, MAX_LINES)} codeStyle={textStyle} />
            {lines.length > MAX_LINES && (
                <IntlText
                    id="mobile.markdown.code.plusMoreLines"
                    values={{count: lines.length - MAX_LINES}}
                    className={styles.more}
                />
            )}
            {languageName && <span className={styles.language}>{languageName}</span>}
        </FeedbackTouchable>
    );
}
