/*
 * Derives the styles of message content from a theme, in one sheet for texts and one for the
 * blocks around them. Colors come from the theme, partly faded with `changeOpacity`, while sizes
 * and spacing are the same in all themes.
 */
import type {Style} from '@/styles/css';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';

/**
 * Inline code and code blocks both take their font from here, so they stay alike.
 */
export const getCodeFont = (): string => 'monospace';

/**
 * All six heading levels share this object and so look the same. To set one level apart, give its
 * key an object of its own.
 */
const heading: Style = {fontSize: 17, fontWeight: 700, lineHeight: 25};
/**
 * Shared by the six `Text` keys, separately from the font.
 */
const headingText: Style = {paddingBottom: 8};

/** Class names by the kind of text in a message. */
export const getMarkdownTextStyles = makeStyleSheetFromTheme(theme => ({
    emph: {fontStyle: 'italic'},
    strong: {fontWeight: 'bold'},
    del: {textDecoration: 'line-through'},
    link: {color: theme.linkColor},
    heading1: heading,
    heading1Text: headingText,
    heading2: heading,
    heading2Text: headingText,
    heading3: heading,
    heading3Text: headingText,
    heading4: heading,
    heading4Text: headingText,
    heading5: heading,
    heading5Text: headingText,
    heading6: heading,
    heading6Text: headingText,
    code: {
        alignSelf: 'center',
        backgroundColor: changeOpacity(theme.centerChannelColor, 0.07),
        fontFamily: getCodeFont(),
    },
    codeBlock: {fontFamily: getCodeFont()},
    mention: {color: theme.linkColor},
    error: {color: theme.errorTextColor},
    table_header_row: {fontWeight: 700},
    mention_highlight: {backgroundColor: theme.mentionHighlightBg, color: theme.mentionHighlightLink},
}));

/** Class names of what stands between the texts. */
export const getMarkdownBlockStyles = makeStyleSheetFromTheme(theme => ({
    adjacentParagraph: {marginTop: 6},
    horizontalRule: {
        backgroundColor: theme.centerChannelColor,
        border: 0,
        height: 1,
        margin: '10px 0',
    },
    quoteBlockIcon: {color: changeOpacity(theme.centerChannelColor, 0.5)},
}));
