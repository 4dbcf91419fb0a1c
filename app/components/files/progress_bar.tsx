import styles from './progress_bar.module.css';

interface Props {
    /** From 0 to 1. */
    progress: number;
    /** What is on its way. */
    label?: string;
}

/** A thin line that fills up, as wide as its place. */
export const ProgressBar = ({progress, label}: Props) => (
    <span
        className={styles.track}
        role="progressbar"
        aria-label={label}
        aria-valuenow={Math.round(progress * 100)}
        data-testid="progress_bar"
    >
        <span className={styles.fill} style={{scale: `${progress} 1`}} />
    </span>
);
