import {concatStyles} from '@/styles/class_names';
import styles from './code_lines.module.css';

interface Props {
    lines: string[];
    /** Among messages it does not: a drag over it scrolls them. */
    scrolls?: boolean;
}

/** Code beside the numbers of its lines. */
export const CodeLines = ({lines, scrolls = false}: Props) => (
    <span className={styles.lines}>
        <span className={concatStyles(styles.numbers, lines.length > 9 && styles.many)} aria-hidden>
            {lines.map((_line, index) => index + 1).join('\n')}
        </span>
        <span className={concatStyles(styles.code, scrolls && styles.scrolling)}>{lines.join('\n')}</span>
    </span>
);
