import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';

interface EmptyProps {
    title: ReactNode;
    /** An explanation in one sentence. */
    children?: ReactNode;
    /** A button. */
    action?: ReactNode;
    drawing?: ReactNode;
    testID?: string;
}

/** Shown instead of an empty screen or list. */
export const EmptyState = ({title, children, action, drawing, testID}: EmptyProps) => (
    <section className="empty" data-testid={testID}>
        {drawing}
        <h2>{title}</h2>
        {children && <p>{children}</p>}
        {action}
    </section>
);

interface BannerProps {
    kind?: 'good';
    className?: string;
    testID?: string;
    children: ReactNode;
}

/** A line below the top bar, for example about a lost connection. */
export const Banner = ({kind, className, testID, children}: BannerProps) => (
    <div role="status" className={concatStyles('banner', kind && `banner-${kind}`, className)} data-testid={testID}>
        {children}
    </div>
);
