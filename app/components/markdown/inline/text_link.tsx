import type {MouseEvent, ReactNode} from 'react';
import {type PressOptions, usePress} from '@/hooks/use_press';

interface Props extends PressOptions {
    /** Where it would lead outside the app; a press does what `onPress` says. */
    href: string;
    className?: string;
    children: ReactNode;
}

/** Words that can be pressed, and are broken into lines and selected as those around them. */
export function TextLink({href, className, children, ...options}: Props) {
    const {onClick, ...press} = usePress(options);
    const follow = (event: MouseEvent) => {
        event.preventDefault();
        onClick?.(event);
    };
    return (
        <a href={href} className={className} draggable={false} onClick={follow} {...press}>
            {children}
        </a>
    );
}
