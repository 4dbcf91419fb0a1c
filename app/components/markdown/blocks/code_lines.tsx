import {concatStyles} from '@/styles/class_names';
import styles from './code_lines.module.css';

interface Props {
    lines: string[];
    /** False in the message list, so that a drag always scrolls the list. */
    scrolls?: boolean;
}

/** Code with line numbers. Long lines are cut off, or scroll sideways if `scrolls` is true. */
export const CodeLines = ({lines, scrolls = false}: Props) => (
    <span className={styles.lines}>
        <span className={concatStyles(styles.numbers, lines.length > 9 && styles.many)} aria-hidden>
            {lines.map((_line, index) => index + 1).join('\n')}
        </span>
        <span className={concatStyles(styles.code, scrolls && styles.scrolling)}>{lines.join('\n')}</span>
    </span>
);
