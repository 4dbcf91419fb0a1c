import {colorStatusBar} from '@platform/status_bar';
import {useEffect} from 'react';
import {useTheme} from '@/hooks/use_theme';

/** The system's bar takes the colour of the screen's header, and picks icons that can be seen on it. */
export function ThemedStatusBar({headerColor}: {headerColor?: string}) {
    const {sidebarHeaderBg} = useTheme();
    const color = headerColor ?? sidebarHeaderBg;
    useEffect(() => colorStatusBar(color), [color]);
    return null;
}
