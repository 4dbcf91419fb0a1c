import type {ReactNode} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import styles from './block_quote.module.css';

interface Props {
    /** Whether an image interrupts the quote before this part. Only the first part has the quotation mark. */
    continue?: boolean;
    children: ReactNode;
}

export const MarkdownBlockQuote = ({continue: isContinued = false, children}: Props) => (
    <blockquote className={styles.quote}>
        {!isContinued && <OrvicIcon name="format-quote-open" className={styles.mark} />}
        {children}
    </blockquote>
);
