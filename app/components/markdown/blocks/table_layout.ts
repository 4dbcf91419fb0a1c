/** The widths of a column in pixels: the first in a preview, the second in the full view or for a single column. */
export const CELL_MIN_WIDTH = 96;
export const CELL_MAX_WIDTH = 192;

/** The window of the app. The width excludes a permanent sidebar. */
export interface Window {
    width: number;
    isLandscape: boolean;
    isTablet: boolean;
}

/** The maximum number of columns in a preview, and also of rows. */
export const maxPreviewColumns = ({width}: Pick<Window, 'width'>): number => Math.floor(width / CELL_MIN_WIDTH);

/** The width in pixels of a table for which `fillsWidth` is false. Counts at most `maxPreviewColumns` columns. */
export function tableWidth(columns: number, isFullView: boolean, window: Window): number {
    const shownColumns = Math.min(columns, maxPreviewColumns(window));
    return shownColumns * (isFullView || shownColumns === 1 ? CELL_MAX_WIDTH : CELL_MIN_WIDTH);
}

/** Whether a table takes the full width of the message, or of the screen in the full view. */
export function fillsWidth(columns: number, isFullView: boolean, {isLandscape, isTablet}: Window): boolean {
    if (isFullView) {
        return !isTablet && (columns === 3 || columns === 4);
    }
    return (!isTablet && (columns === 2 || columns === 3)) || (isLandscape && columns === 4);
}
