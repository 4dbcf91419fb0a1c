import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';

interface EmptyProps {
    /** What is missing. */
    title: ReactNode;
    /** Why, in one sentence. */
    children?: ReactNode;
    /** A button, where something can be done. */
    action?: ReactNode;
    drawing?: ReactNode;
    testID?: string;
}

/** A screen or a list without content. */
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

/** One line under the bar: no connection, an announcement. */
export const Banner = ({kind, className, testID, children}: BannerProps) => (
    <div role="status" className={concatStyles('banner', kind && `banner-${kind}`, className)} data-testid={testID}>
        {children}
    </div>
);
