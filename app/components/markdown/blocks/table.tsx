/*
 * Renders a table node twice over: as a preview cut to what the window has room for, and, through
 * a function passed to the `Table` screen, with all rows and cells. Both go through `renderRows`
 * and `renderRow`, which leave the content of a cell to `renderCell`. The widths depend on the
 * number of columns in the first row and on the window, which comes from the store.
 */
import {createElement, type ReactNode} from 'react';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useText} from '@/i18n/use_text';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getContentWidth, isLandscape, isTablet} from '@/store/selectors/device';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import type {MarkdownNode, NodeOf} from '../tree/nodes';
import styles from './table.module.css';
import {fillsWidth, maxPreviewColumns, tableWidth, type Window} from './table_layout';

/**
 * Returns a new object for each call, so `useSelector` has to compare with `sameFields`. By
 * identity, each store update would render the table again.
 */
const getWindow = (state: GlobalState): Window => ({
    width: getContentWidth(state),
    isLandscape: isLandscape(state),
    isTablet: isTablet(state),
});

interface Props {
    table: NodeOf<'table'>;
    renderCell: (node: NodeOf<'tableCell'>) => ReactNode;
    postId?: string;
}

/** A preview with the first rows and columns of a table. A tap opens the full one. */
export function MarkdownTable({table, renderCell, postId}: Props) {
    const text = useText();
    const window = useSelector(getWindow, sameFields);
    // Limits the rows as well as the columns. A width of 360 has room for floor(360 / 96) = 3 of
    // each.
    const maxColumns = maxPreviewColumns(window);
    const rows = table.children;
    // A table without rows has 0 columns.
    const columns = rows[0]?.children?.length ?? 0;

    // The first row gets header cells. Without a `limit`, `slice(0, undefined)` keeps all cells.
    const renderRow = (row: MarkdownNode, index: number, limit?: number) => {
        const Cell = index === 0 ? 'th' : 'td';
        const cells = row.children?.filter(node => node.type === 'tableCell') ?? [];
        // Cells passed as separate arguments need no keys, unlike an array of children. An empty
        // `align` becomes undefined, so that the attribute is left out.
        return createElement(
            'tr',
            null,
            ...cells
                .slice(0, limit)
                .map(cell => createElement(Cell, {align: cell.align || undefined}, renderCell(cell))),
        );
    };
    const renderRows = (limit?: number) => (
        <table className={styles.table}>
            {createElement('tbody', null, ...rows.slice(0, limit).map((row, index) => renderRow(row, index, limit)))}
        </table>
    );
    // `renderRows` is passed without a limit, and `true` asks for the sizes of the full view. The
    // width still counts no more columns than a preview has: 8 columns in a window of 360 give 3 *
    // 192 = 576 pixels.
    const open = () =>
        goToScreen(
            'Table',
            {id: 'mobile.routes.table'},
            {
                postId,
                renderRows,
                tableWidth: tableWidth(columns, true, window),
                renderAsFlex: fillsWidth(columns, true, window),
            },
        );

    // On an upright phone with a width of 360, 3 columns fill the message, while 4 columns get 3 *
    // 96 = 288 pixels.
    const isFull = fillsWidth(columns, false, window);
    return (
        <div dir="auto">
            <FeedbackTouchable
                container
                type="opacity"
                className={concatStyles(styles.preview, isFull && styles.full)}
                onPress={open}
            >
                <div className={styles.view}>
                    <div style={{width: isFull ? '100%' : tableWidth(columns, false, window)}}>
                        {renderRows(maxColumns)}
                    </div>
                    <i className={concatStyles(styles.end, columns > Math.min(maxColumns, 5) && styles.cut)} />
                    <i className={concatStyles(styles.bottom, rows.length > maxColumns && styles.cut)} />
                </div>
                <IconButton
                    icon="arrow-expand"
                    label={text('mobile.routes.table')}
                    className={styles.expand}
                    onPress={open}
                />
            </FeedbackTouchable>
        </div>
    );
}
