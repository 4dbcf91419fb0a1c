import {isUnsafeURL} from '@platform/open_url';
import type {MouseEvent, ReactNode} from 'react';
import {type PressOptions, usePress} from '@/hooks/use_press';
import {addProtocol} from '@/model/links';

interface Props extends PressOptions {
    /**
     * Only for the browser, which shows the URL, and opens it in a new tab for Ctrl or the middle mouse button. One that
     * begins with "#" opens no tab: it would show the current channel.
     */
    href: string;
    className?: string;
    children: ReactNode;
}

/**
 * An inline link that calls `onPress` instead of following `href`. Unlike a button, it wraps and can be selected like
 * the text around it.
 */
export function TextLink({href, className, children, ...options}: Props) {
    const {onClick, ...press} = usePress(options);
    const hasPage = !href.startsWith('#');
    const follow = (event: MouseEvent) => {
        const opensTab = (event.ctrlKey || event.metaKey) && hasPage;
        if (!opensTab) {
            event.preventDefault();
            onClick?.(event);
        }
    };
    const followInTab = (event: MouseEvent) => {
        if (!hasPage) {
            event.preventDefault();
        }
    };
    const url = addProtocol(href);
    return (
        <a
            href={isUnsafeURL(url) ? '#' : url}
            className={className}
            draggable={false}
            onClick={follow}
            onAuxClick={followInTab}
            {...press}
        >
            {children}
        </a>
    );
}
