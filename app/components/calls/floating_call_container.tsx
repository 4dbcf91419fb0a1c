import styles from './call_bars.module.css';
import {CurrentCallBar} from './current_call_bar';
import {JoinCallBar} from './join_call_bar';

/** The bars for joining the channel's call and for controlling the joined one. Each is hidden without such a call. */
export const FloatingCallContainer = () => (
    <div className={styles.container}>
        <JoinCallBar />
        <CurrentCallBar />
    </div>
);
