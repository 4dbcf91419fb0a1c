/*
 * Turns the number of free places into one of three translated texts.
 */
import {useText} from '@/i18n/use_text';
import styles from './remaining_hint.module.css';

/** Says how many more people can be selected. */
export function RemainingHint({remaining}: {remaining: number}) {
    const text = useText();
    const hint = () => {
        // Negative numbers count as full too, so 0 and -1 give the same text.
        if (remaining <= 0) {
            return text('mobile.more_dms.cannot_add_more');
        }
        // The singular has its own text without a number.
        return remaining === 1 ? text('mobile.more_dms.one_more') : text('mobile.more_dms.add_more', {remaining});
    };
    return (
        <div className="column">
            <p className={styles.hint}>{hint()}</p>
        </div>
    );
}
