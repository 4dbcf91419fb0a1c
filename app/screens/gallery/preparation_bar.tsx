/*
 * Shows one fraction as a bar and as a number, with the class names of the footer's own
 * stylesheet.
 */
import {ProgressBar} from '@/components/files/progress_bar';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import styles from './footer.module.css';

/** The progress of a download, shown in place of the footer. */
export function PreparationBar({progress}: {progress: number}) {
    const text = useText();
    // The check mark appears only at 1. Rounding can show 100% shortly before, for example at
    // 0.996.
    return (
        <div className={styles.footer}>
            <span className={styles.name}>{text('mobile.prepare_file.text')}</span>
            <ProgressBar progress={progress} label={text('mobile.prepare_file.text')} />
            <span className={styles.share}>
                {progress < 1 ? `${Math.round(progress * 100)}%` : <OrvicIcon name="check" />}
            </span>
        </div>
    );
}
