import type {ReactNode} from 'react';

interface Props {
    title?: ReactNode;
    /** A second, smaller line. */
    subtitle?: ReactNode;
    /** Icon buttons before and after the title. */
    left?: ReactNode;
    right?: ReactNode;
    testID?: string;
}

/**
 * The bar at the top of a screen, for screens that are opened without a title. Others get their bar from the
 * navigation.
 */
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
