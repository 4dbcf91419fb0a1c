import {memo} from 'react';
import {useText} from '@/i18n/use_text';
import type {DraftTarget} from '@/model/drafts';
import {useSelector} from '@/store/react';
import {getUsersTyping} from '@/store/selectors/typing';
import {sameFields} from '@/utils/records';
import styles from './composer.module.css';

/** Who else is writing there. */
export const TypingIndicator = memo(function TypingIndicator(target: DraftTarget) {
    const text = useText();
    const names = useSelector(state => getUsersTyping(state, target), sameFields);
    const last = names.at(-1);
    if (last === undefined) {
        return null;
    }
    const others = names.slice(0, -1);
    return (
        <p className={`line ${styles.typing}`} data-testid="typing_indicator">
            {others.length
                ? text('msg_typing.areTyping', {users: others, last})
                : text('msg_typing.isTyping', {user: last})}
        </p>
    );
});
