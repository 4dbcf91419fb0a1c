/*
 * Shows a quotation mark in a column of fixed width, beside the quoted content.
 */
import type {ReactNode} from 'react';
import {OrvicIcon} from '@/components/orvic_icon';
import {createStyleSheet} from '@/styles/style_sheet';

/**
 * Without `minWidth: 0`, a flex item doesn't shrink below its content, and a long word could widen
 * the quote.
 */
const styles = createStyleSheet({
    quote: {display: 'flex', margin: 0},
    mark: {flexShrink: 0, width: 23},
    content: {flex: 1, minWidth: 0},
});

export const MarkdownBlockQuote = ({iconStyle, children}: {iconStyle?: string; children: ReactNode}) => (
    <blockquote className={styles.quote}>
        <div className={styles.mark}>
            <OrvicIcon name="format-quote-open" size={20} className={iconStyle} />
        </div>
        <div className={styles.content}>{children}</div>
    </blockquote>
);
