import {memo} from 'react';
import {shallowEqual, useSelector} from 'react-redux';
import {useText} from '@/i18n/use_text';
import type {DraftTarget} from '@/model/drafts';
import {getUsersTyping} from '@/store/selectors/typing';
import type {GlobalState} from '@/store/state';
import styles from './composer.module.css';

/** Who else is writing there. */
export const TypingIndicator = memo(function TypingIndicator(target: DraftTarget) {
    const text = useText();
    const names = useSelector((state: GlobalState) => getUsersTyping(state, target), shallowEqual);
    const last = names.at(-1);
    if (last === undefined) {
        return null;
    }
    const others = names.slice(0, -1).join(', ');
    return (
        <p className={`line ${styles.typing}`} data-testid="typing_indicator">
            {others ? text('msg_typing.areTyping', {users: others, last}) : text('msg_typing.isTyping', {user: last})}
        </p>
    );
});
