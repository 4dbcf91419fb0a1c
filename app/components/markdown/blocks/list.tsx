import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';
import styles from './list.module.css';

interface ListProps {
    ordered: boolean;
    largest: number;
    level: number;
    children: ReactNode;
}

/**
 * A list. If it is `ordered`, its numbers have space for the digits of the `largest`. Otherwise, its bullets depend on the
 * nesting `level`, which starts with 1.
 */
export const MarkdownList = ({ordered, largest, level, children}: ListProps) =>
    ordered ? (
        <ol dir="auto" className={styles.list} style={{'--digits': String(largest).length} as object}>
            {children}
        </ol>
    ) : (
        <ul dir="auto" className={concatStyles(styles.list, level % 2 === 0 && styles.inner)}>
            {children}
        </ul>
    );

interface ItemProps {
    /** The item's number, which only ordered lists show. */
    index: number;
    continue?: boolean;
    children: ReactNode;
}

/** An item of a list. With `continue`, it is the rest of an item after an image, and has no bullet or number. */
export const MarkdownListItem = ({index, continue: isContinued, children}: ItemProps) => (
    // Preact leaves out the number 0.
    <li value={String(index)} className={isContinued ? styles.continued : undefined}>
        {children}
    </li>
);
