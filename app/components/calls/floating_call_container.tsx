import styles from './call_bars.module.css';
import {CurrentCallBar} from './current_call_bar';
import {JoinCallBar} from './join_call_bar';

/** The call bars, below the channel's top bar. */
export const FloatingCallContainer = () => (
    <div className={styles.container}>
        <JoinCallBar />
        <CurrentCallBar />
    </div>
);
