export const CELL_MIN_WIDTH = 96;
export const CELL_MAX_WIDTH = 192;

export interface Window {
    width: number;
    isLandscape: boolean;
    isTablet: boolean;
}

/** How many columns a preview shows. It has no more rows either. */
export const maxPreviewColumns = ({width}: Pick<Window, 'width'>): number => Math.floor(width / CELL_MIN_WIDTH);

/** In pixels, of a table that doesn't fill the width. */
export function tableWidth(columns: number, isFullView: boolean, window: Window): number {
    const counted = Math.min(columns, maxPreviewColumns(window));
    return counted * (isFullView || counted === 1 ? CELL_MAX_WIDTH : CELL_MIN_WIDTH);
}

/** Whether a table is as wide as its place. */
export function fillsWidth(columns: number, isFullView: boolean, {isLandscape, isTablet}: Window): boolean {
    if (isFullView) {
        return !isTablet && (columns === 3 || columns === 4);
    }
    return (!isTablet && (columns === 2 || columns === 3)) || (isLandscape && columns === 4);
}
