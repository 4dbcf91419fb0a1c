import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';
import styles from './list.module.css';

interface ListProps {
    ordered: boolean;
    /** The numbers of the first and the last item. */
    start: number;
    last: number;
    /** The nesting level, starting with 1. */
    level: number;
    children: ReactNode;
}

export const MarkdownList = ({ordered, start, last, level, children}: ListProps) =>
    ordered ? (
        <ol className={styles.list} start={start} style={{'--digits': String(last).length} as object}>
            {children}
        </ol>
    ) : (
        <ul className={concatStyles(styles.list, level % 2 === 0 && styles.inner)}>{children}</ul>
    );

interface ItemProps {
    /** Whether an image interrupts the item before this part. Only the first part has the bullet or number. */
    continue?: boolean;
    children: ReactNode;
}

export const MarkdownListItem = ({continue: isContinued, children}: ItemProps) => (
    <li className={isContinued ? styles.continued : undefined}>{children}</li>
);
