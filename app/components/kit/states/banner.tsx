import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';

/** A line below the top bar, for example about a lost connection. */
export const Banner = ({className, children}: {className?: string; children: ReactNode}) => (
    <div role="status" className={concatStyles('banner', className)}>
        {children}
    </div>
);
