import {OrvicIcon} from '@/components/icons/orvic_icon';
import {IntlText} from '@/components/text/intl_text';
import styles from './main_sidebar.module.css';

interface Props {
    visible: boolean;
    onPress: () => void;
}

/** A button for returning to the unread section at the top of the channel list. `onPress` does the scrolling. */
export const UnreadIndicator = ({visible, onPress}: Props) =>
    visible && (
        <div className={`pill ${styles.unreads}`}>
            <button type="button" onClick={onPress} data-testid="unread_indicator">
                <OrvicIcon name="arrow-up" className="icon-small" />
                <IntlText id="sidebar.unreads" />
            </button>
        </div>
    );
