/*
 * Draws the emoji of a custom status, or nothing if the status has no emoji or has expired.
 */
import {useState} from 'react';
import {useSelector} from 'react-redux';
import {isCustomStatusExpired, makeGetCustomStatus} from '@/store/selectors/custom_status';
import type {GlobalState} from '@/store/state';
import {EmojiView} from './emoji_view';

interface Props {
    /** The signed-in user when left out. */
    userID?: string;
    emojiSize?: number;
    className?: string;
    testID?: string;
}

/** The emoji of a user's custom status, for as long as that lasts. */
export function CustomStatusEmoji({userID, emojiSize = 16, className, testID}: Props) {
    // Passed as the initialiser, so the factory runs once and each mounted component keeps its own
    // selector across renders.
    const [getCustomStatus] = useState(makeGetCustomStatus);
    const status = useSelector((state: GlobalState) => getCustomStatus(state, userID));
    const isExpired = useSelector((state: GlobalState) => isCustomStatusExpired(state, status));
    if (!status?.emoji || isExpired) {
        return null;
    }
    // With the emoji 'tea' and the test id 'row', the element is found as
    // 'row.custom_status_emoji.tea'.
    const id = `custom_status_emoji.${status.emoji}`;
    return (
        <span className={className} data-testid={testID ? `${testID}.${id}` : id}>
            <EmojiView emojiName={status.emoji} size={emojiSize} literal={status.emoji} />
        </span>
    );
}
