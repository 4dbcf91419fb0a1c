import {colorStatusBar} from '@platform/status_bar';
import {useEffect} from 'react';

/** Gives the system's bar a colour of its own while a screen is open; else it has that of the theme's headers. */
export function ThemedStatusBar({headerColor}: {headerColor: string}) {
    useEffect(() => colorStatusBar(headerColor), [headerColor]);
    return null;
}
