import type {ReactNode} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import styles from './block_quote.module.css';

interface Props {
    continue?: boolean;
    children: ReactNode;
}

/** A quote. With `continue`, it is the rest of a quote after an image, and has no quotation mark. */
export const MarkdownBlockQuote = ({continue: isContinued = false, children}: Props) => (
    <blockquote dir="auto" className={styles.quote}>
        {!isContinued && <OrvicIcon name="format-quote-open" className={styles.mark} />}
        {children}
    </blockquote>
);
