import styles from './call_bars.module.css';
import {CurrentCallBar} from './current_call_bar';
import {JoinCallBar} from './join_call_bar';

/**
 * The bars for joining the channel's call and for controlling the joined one. Each is hidden without such a call. The
 * container takes the focus when the pressed bar disappears, so that the keyboard is next to the other one.
 */
export const FloatingCallContainer = () => (
    <div className={styles.container} tabIndex={-1}>
        <JoinCallBar />
        <CurrentCallBar />
    </div>
);
