import {concatStyles} from '@/styles/class_names';

interface Props {
    /** A positive number shows a count of mentions, a negative one a dot for unread messages, and 0 nothing. */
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
