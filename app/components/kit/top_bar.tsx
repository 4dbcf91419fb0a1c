import type {ReactNode} from 'react';

interface Props {
    title?: ReactNode;
    /** A second, smaller line. */
    subtitle?: ReactNode;
    /** Icon buttons before the title, and after it. */
    left?: ReactNode;
    right?: ReactNode;
    testID?: string;
}

/** The bar at the top of a screen. Screens that are opened with a title have one already. */
export function TopBar({title, subtitle, left, right, testID}: Props) {
    const Title = title ? 'h1' : 'div';
    return (
        <header className="bar on-header" data-testid={testID}>
            {left}
            <Title className={`bar-title ${typeof title === 'string' && !subtitle ? 'two-lines' : 'line'}`}>
                {title}
                {subtitle && <small className="line">{subtitle}</small>}
            </Title>
            {right}
        </header>
    );
}
