import {IntlText} from '@/components/text/intl_text';
import styles from './post.module.css';
import {PostTime} from './post_time';

/** The header of a system message. */
export const SystemHeader = ({createAt}: {createAt: number}) => (
    <header className={styles.head}>
        <IntlText id="post_info.system" className={styles.author} />
        <PostTime value={createAt} />
    </header>
);
