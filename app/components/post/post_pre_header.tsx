import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IntlText} from '@/components/text/intl_text';
import styles from './post.module.css';

/** The line above a post that is pinned or saved. The caller leaves it out for other posts. */
export function PostPreHeader({isPinned, isSaved}: {isPinned: boolean; isSaved: boolean}) {
    const singleId = isPinned ? 'mobile.post_pre_header.pinned' : 'mobile.post_pre_header.flagged';
    return (
        <p className={styles.mark}>
            <span>
                {isPinned && <OrvicIcon name="pin-outline" className="icon-small" />}
                {isSaved && <OrvicIcon name="bookmark-outline" className="icon-small" />}
            </span>
            <IntlText id={isPinned && isSaved ? 'mobile.post_pre_header.pinned_flagged' : singleId} />
        </p>
    );
}
