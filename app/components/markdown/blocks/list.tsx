import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';
import styles from './list.module.css';

interface ListProps {
    ordered: boolean;
    start: number;
    last: number;
    level: number;
    children: ReactNode;
}

/**
 * A list. If it is `ordered`, its numbers begin with `start`, and have space for the digits of `last`. Otherwise, its
 * bullets depend on the nesting `level`, which starts with 1.
 */
export const MarkdownList = ({ordered, start, last, level, children}: ListProps) =>
    ordered ? (
        <ol dir="auto" className={styles.list} start={start} style={{'--digits': String(last).length} as object}>
            {children}
        </ol>
    ) : (
        <ul dir="auto" className={concatStyles(styles.list, level % 2 === 0 && styles.inner)}>
            {children}
        </ul>
    );

interface ItemProps {
    continue?: boolean;
    children: ReactNode;
}

/** An item of a list. With `continue`, it is the rest of an item after an image, and has no bullet or number. */
export const MarkdownListItem = ({continue: isContinued, children}: ItemProps) => (
    <li className={isContinued ? styles.continued : undefined}>{children}</li>
);
