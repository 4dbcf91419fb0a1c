import type {GlyphName} from '@/components/icons/icon_glyphs';
import {showModalOverCurrentContext} from '../helpers';

interface Request {
    options: ReadonlyArray<string | {text: string; icon?: GlyphName}>;
    /** This option and those after it are not shown: a tap beside the sheet cancels. */
    cancelButtonIndex?: number;
    title?: string;
    subtitle?: string;
}

/** Lets the user choose from a sheet of options; the callback gets the index of the chosen one. */
export function showBottomSheetWithOptions(
    {options, cancelButtonIndex, title = '', subtitle}: Request,
    callback: (index: number) => void,
): void {
    const items = options.slice(0, cancelButtonIndex).map((option, index) => ({
        ...(typeof option === 'string' ? {text: option} : option),
        action: () => callback(index),
    }));
    showModalOverCurrentContext('OptionsModal', {title, subtitle, items});
}
