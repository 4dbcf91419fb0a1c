import type {ReactNode} from 'react';

interface Props {
    title: ReactNode;
    /** An explanation in one sentence. */
    children?: ReactNode;
    /** A button. */
    action?: ReactNode;
    drawing?: ReactNode;
}

/** Shown instead of an empty screen or list. */
export const EmptyState = ({title, children, action, drawing}: Props) => (
    <section className="empty">
        {drawing}
        <h2>{title}</h2>
        {children && <p>{children}</p>}
        {action}
    </section>
);
