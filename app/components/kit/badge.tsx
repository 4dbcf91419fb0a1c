import {concatStyles} from '@/styles/class_names';

interface Props {
    /** Above 0 they are mentions. Below, something is unread, and nobody counts it. */
    count: number;
    className?: string;
    testID?: string;
}

const MOST = 99;

export function Badge({count, className, testID}: Props) {
    if (count === 0) {
        return null;
    }
    return (
        <span className={concatStyles(count > 0 ? 'badge' : 'dot', className)} data-testid={testID}>
            {count > MOST ? `${MOST}+` : count > 0 && count}
        </span>
    );
}
