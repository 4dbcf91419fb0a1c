import type {ReactNode} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import styles from './block_quote.module.css';

interface Props {
    /** Its first part stands before an image and has the mark. */
    continue?: boolean;
    children: ReactNode;
}

export const MarkdownBlockQuote = ({continue: isContinued = false, children}: Props) => (
    <blockquote className={styles.quote}>
        {!isContinued && <OrvicIcon name="format-quote-open" className={styles.mark} />}
        {children}
    </blockquote>
);
