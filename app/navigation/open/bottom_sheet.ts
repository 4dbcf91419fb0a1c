import {showModalOverCurrentContext} from '../helpers';
import type {OptionsModalItem} from '../screens';

interface Request {
    options: ReadonlyArray<string | Omit<OptionsModalItem, 'action'>>;
    cancelButtonIndex?: number;
    title?: string;
    subtitle?: string;
}

/**
 * Shows a list of options in a bottom sheet. The callback gets the index of the selected one, and is not called if the
 * user cancels with a tap beside the sheet. Options from `cancelButtonIndex` on are left out.
 */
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
