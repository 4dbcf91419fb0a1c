/*
 * Renders ordered and bulleted lists, with the marker of an item in a span of its own. The list
 * sets the width of that column as `--bullet-width`, which its items inherit, so that their
 * contents start at the same edge.
 */
import type {ReactNode} from 'react';
import {createStyleSheet} from '@/styles/style_sheet';

/**
 * As a flex container, the `li` loses the browser's own marker, which would otherwise show beside
 * the span.
 */
const styles = createStyleSheet({
    item: {display: 'flex', gap: 5},
    bullet: {flexShrink: 0, width: 'var(--bullet-width)', textAlign: 'right'},
    content: {flex: 1, minWidth: 0},
});

const BULLET_WIDTH = 15;

/** Wide enough for the last number. */
const numberWidth = (last: number) => 9 * String(last).length + 7;

interface ListProps {
    ordered: boolean;
    start: number;
    count: number;
    children: ReactNode;
}

export function MarkdownList({ordered, start, count, children}: ListProps) {
    // Three items from 98 end with 100, so the column is 9 * 3 + 7 = 34 pixels wide.
    const width = ordered ? numberWidth(start + count - 1) : BULLET_WIDTH;
    const style = {'--bullet-width': `${width}px`} as object;
    return ordered ? (
        <ol start={start} style={style}>
            {children}
        </ol>
    ) : (
        <ul style={style}>{children}</ul>
    );
}

interface ItemProps {
    ordered: boolean;
    index: number;
    /** How many lists the item lies in. */
    level: number;
    children: ReactNode;
}

export function MarkdownListItem({ordered, index, level, children}: ItemProps) {
    const bullet = level % 2 ? '•' : '◦';
    return (
        <li className={styles.item}>
            <span className={styles.bullet}>{ordered ? `${index}.` : bullet}</span>
            <div className={styles.content}>{children}</div>
        </li>
    );
}
