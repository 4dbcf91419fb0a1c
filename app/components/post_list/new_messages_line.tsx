import {IntlText} from '@/components/text/intl_text';
import {concatStyles} from '@/styles/class_names';
import styles from './separator.module.css';

interface Props {
    moreMessages?: boolean;
    testID?: string;
}

/** The line above the unread messages. `moreMessages` changes its text if there are more than the list has loaded. */
export const NewMessagesLine = ({moreMessages = false, testID}: Props) => (
    <div className={concatStyles(styles.separator, styles.new)} data-testid={testID}>
        {/* Screen readers can jump to a heading. */}
        <IntlText id={moreMessages ? 'mobile.posts_view.moreMsg' : 'posts_view.newMsg'} as="h2" tabIndex={-1} />
    </div>
);
