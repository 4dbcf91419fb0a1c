/*
 * Splits the code into lines and hands only the first ones to `CodeLines`, so that a message stays
 * short however long its code is. Both the tap and the long press use the whole `content`, not the
 * preview.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {getDisplayNameForLanguage} from '@/model/posts/code_languages';
import {goToScreen} from '@/navigation/helpers';
import {offerCopy} from '@/navigation/open/copy_menu';
import type {BarText} from '@/navigation/types';
import {concatStyles} from '@/styles/class_names';
import styles from './code_block.module.css';
import {CodeLines} from './code_lines';

const MAX_PREVIEW_LINES = 4;

interface Props {
    content: string;
    language?: string;
    /**
     * Only passed on to the screen with the full code.
     */
    postId?: string;
}

/** A preview of the first lines of code. A tap opens the full code, a long press offers to copy it. */
export function MarkdownCodeBlock({content, language = '', postId}: Props) {
    const text = useText();
    // A line break at the end counts as one more, empty line. Six lines show four and a count of
    // 2.
    const lines = content.split('\n');
    // If this is empty, the label is left out and the title names no language.
    const languageName = getDisplayNameForLanguage(language);

    // The keyboard is dismissed first, and the screen opens in the next animation frame. The title
    // is a message ID with its values, not a translated text.
    const open = () => {
        const title: BarText = languageName
            ? {id: 'mobile.routes.code', values: {language: languageName}}
            : {id: 'mobile.routes.code.noLanguage'};
        dismissKeyboard();
        requestAnimationFrame(() => goToScreen('Code', title, {content, postId}));
    };
    return (
        <FeedbackTouchable
            type="opacity"
            className={concatStyles('card', styles.code)}
            onPress={open}
            onLongPress={() => offerCopy(text, 'mobile.markdown.code.copy_code', content)}
        >
            {languageName && <span className={styles.language}>{languageName}</span>}
            <CodeLines lines={lines.slice(0, MAX_PREVIEW_LINES)} />
            {lines.length > MAX_PREVIEW_LINES && (
                <IntlText
                    id="mobile.markdown.code.plusMoreLines"
                    values={{count: lines.length - MAX_PREVIEW_LINES}}
                    className={styles.more}
                />
            )}
        </FeedbackTouchable>
    );
}
