import {concatStyles} from '@/styles/class_names';
import styles from './code_lines.module.css';

interface Props {
    lines: string[];
    className?: string;
}

/** Code beside the numbers of its lines. */
export const CodeLines = ({lines, className}: Props) => (
    <span className={concatStyles(styles.lines, className)}>
        <span className={concatStyles(styles.numbers, lines.length > 9 && styles.many)} aria-hidden>
            {lines.map((_line, index) => index + 1).join('\n')}
        </span>
        <span className={styles.code}>{lines.join('\n')}</span>
    </span>
);
