/*
 * Fills the general empty state with a large icon on a badge, a title and a description.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {EmptyState} from '@/components/kit/states/empty_state';
import {IntlText} from '@/components/text/intl_text';
import type {MessageId} from '@/i18n/messages';
import styles from './result_list.module.css';

interface Props {
    icon: GlyphName;
    /**
     * Title and description are message ids, not texts. `IntlText` turns them into words here, so
     * callers don't have to translate anything.
     */
    title: MessageId;
    description: MessageId;
}

/** Shown instead of an empty list of posts. */
export const ResultsEmptyState = ({icon, title, description}: Props) => (
    <EmptyState
        drawing={
            <span className={styles.badge}>
                <OrvicIcon name={icon} size={72} />
            </span>
        }
        title={<IntlText id={title} />}
    >
        <IntlText id={description} />
    </EmptyState>
);
