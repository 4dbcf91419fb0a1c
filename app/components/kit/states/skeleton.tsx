import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './skeleton.module.css';

interface Props {
    shape: keyof typeof shapes;
    /** Rows beyond the height of the view are cut off. */
    rows?: number;
}

const shapes = {
    post: (
        <>
            <span className="picture skeleton" />
            <span className={styles.lines}>
                <span className="skeleton" />
                <span className="skeleton" />
                <span className="skeleton" />
            </span>
        </>
    ),
    /** A user in a picker, with a checkbox in front. */
    user: (
        <>
            <span className="picture skeleton" />
            <span className="picture skeleton" />
            <span className={styles.lines}>
                <span className="skeleton" />
                <span className="skeleton" />
            </span>
        </>
    ),
    row: (
        <>
            <span className={concatStyles('skeleton', styles.icon)} />
            <span className={concatStyles('skeleton', styles.name)} />
        </>
    ),
};

/** A placeholder while messages or rows load. It is invisible for the first 300 ms. */
export function Skeleton({shape, rows = 20}: Props) {
    const text = useText();
    return (
        <div
            role="progressbar"
            aria-label={text('mobile.loading')}
            className={concatStyles(styles.skeleton, shape !== 'post' && 'column')}
        >
            {Array.from({length: rows}, (_, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: all rows are the same
                <span key={index} className={styles[shape]}>
                    {shapes[shape]}
                </span>
            ))}
        </div>
    );
}
