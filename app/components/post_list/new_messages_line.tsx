import {IntlText} from '@/components/text/intl_text';
import {concatStyles} from '@/styles/class_names';
import styles from './parting.module.css';

interface Props {
    /** There are still more of them than the list holds. */
    moreMessages?: boolean;
    testID?: string;
}

/** The line above what the user has not read yet. */
export const NewMessagesLine = ({moreMessages = false, testID}: Props) => (
    <div className={concatStyles(styles.parting, styles.new)} data-testid={testID}>
        <IntlText id={moreMessages ? 'mobile.posts_view.moreMsg' : 'posts_view.newMsg'} />
    </div>
);
