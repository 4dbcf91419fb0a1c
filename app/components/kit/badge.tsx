import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';

interface Props {
    count: number;
    className?: string;
    testID?: string;
}

const MAX_SHOWN_COUNT = 99;

/** A positive `count` shows a number of mentions, a negative one a dot for unread messages, and 0 nothing. */
export function Badge({count, className, testID}: Props) {
    const text = useText();
    if (count > 0) {
        return (
            <span
                role="img"
                aria-label={text('badge.mentions', {count})}
                className={concatStyles('badge', className)}
                data-testid={testID}
            >
                {count > MAX_SHOWN_COUNT ? `${MAX_SHOWN_COUNT}+` : count}
            </span>
        );
    }
    const unread = text('global_threads.unreads');
    return (
        count < 0 && (
            <span role="img" aria-label={unread} className={concatStyles('dot', className)} data-testid={testID} />
        )
    );
}
