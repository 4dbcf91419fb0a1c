import styles from './progress_bar.module.css';

interface Props {
    progress: number;
    /** The name for screen readers. */
    label?: string;
}

/** Shows a progress from 0 to 1. */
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
