import {colorStatusBar} from '@platform/status_bar';
import {useEffect} from 'react';

/**
 * Sets the colour of the device's status bar while this is mounted. At other times, the bar has the theme's header
 * colour.
 */
export function ThemedStatusBar({headerColor}: {headerColor: string}) {
    useEffect(() => colorStatusBar(headerColor), [headerColor]);
    return null;
}
