import {IntlText} from '@/components/text/intl_text';
import {concatStyles} from '@/styles/class_names';
import styles from './separator.module.css';

interface Props {
    /** Whether there are more new messages than the list has loaded. */
    moreMessages?: boolean;
    testID?: string;
}

/** The line above the unread messages. */
export const NewMessagesLine = ({moreMessages = false, testID}: Props) => (
    <div className={concatStyles(styles.separator, styles.new)} data-testid={testID}>
        <IntlText id={moreMessages ? 'mobile.posts_view.moreMsg' : 'posts_view.newMsg'} />
    </div>
);
