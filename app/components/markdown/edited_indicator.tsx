import {IntlText} from '@/components/intl_text';
import {useTheme} from '@/hooks/use_theme';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {blendColors} from '@/utils/colors';
import type {MarkdownNode, NodeOf} from './tree';

const getStyles = makeStyleSheetFromTheme(theme => ({
    edited: {color: blendColors(theme.centerChannelBg, theme.centerChannelColor, 0.3)},
}));

/** Marks a message as edited: at the end of its last line, or below a block that is not one of text. */
export function addEditedIndicator({children}: NodeOf<'document'>): void {
    const last = children.at(-1);
    const indicator: MarkdownNode = {type: 'editedIndicator', isInParagraph: last?.type !== 'heading'};
    if (last?.type === 'heading' || last?.type === 'paragraph') {
        last.children.push(indicator);
    } else {
        children.push({type: 'paragraph', first: !last, children: [indicator]});
    }
}

export function EditedIndicator({isInParagraph}: {isInParagraph: boolean}) {
    const styles = getStyles(useTheme());
    return (
        <>
            {isInParagraph && ' '}
            <IntlText id="post_message_view.edited" className={styles.edited} />
        </>
    );
}
