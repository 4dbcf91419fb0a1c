/*
 * Turns the list of typing users into one line of text, or renders nothing while the list is
 * empty.
 */
import {memo, useState} from 'react';
import {useText} from '@/i18n/use_text';
import type {DraftTarget} from '@/model/drafts';
import {useSelector} from '@/store/react';
import {makeGetUsersTypingByChannelAndPost} from '@/store/selectors/typing';
import styles from './composer.module.css';

/** Shows which other users are typing in a channel or thread. */
export const TypingIndicator = memo(function TypingIndicator({channelId, rootId}: DraftTarget) {
    const t = useText();
    // React calls the factory once per mounted indicator, which then keeps its own selector across
    // renders.
    const [getUsersTyping] = useState(makeGetUsersTypingByChannelAndPost);
    const names = useSelector(state => getUsersTyping(state, {channelId, postId: rootId}));
    const last = names.at(-1);
    if (last === undefined) {
        return null;
    }
    // The last name is worded separately: with Ann, Bob and Cy, `others` holds Ann and Bob.
    const others = names.slice(0, -1);
    return (
        <p className={`line ${styles.typing}`} data-testid="typing_indicator">
            {others.length ? t('msg_typing.areTyping', {users: others, last}) : t('msg_typing.isTyping', {user: last})}
        </p>
    );
});
