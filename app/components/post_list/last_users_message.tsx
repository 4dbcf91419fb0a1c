/*
 * Shows the first name and a button that counts the others, and after a tap one text with all the
 * names. The expanded state is stored under the sentence's id, so two sentences on a screen must
 * not share one.
 */
import {FormattedMarkdownText} from '@/components/markdown/formatted_markdown_text';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {IntlText} from '@/components/text/intl_text';
import {useScreenState} from '@/hooks/use_screen_state';
import {useText} from '@/i18n/use_text';
import type {ActivitySentence} from './activity_sentences';
import styles from './combined_user_activity.module.css';

/** A sentence about more than two users. Only the first is named until the user expands it. */
export function LastUsersMessage({id, kind, names, actor}: ActivitySentence & {id: string}) {
    const text = useText();
    const [isExpanded, setExpanded] = useScreenState(`others ${id}`, false);
    if (isExpanded) {
        const values = {users: names.slice(0, -1), lastUser: names.at(-1), actor};
        return <RenderedMarkdown value={text(`combined_system_message.${kind}.many_expanded`, values)} />;
    }
    return (
        <p>
            <FormattedMarkdownText id="last_users_message.first" values={{firstUser: names[0]}} />{' '}
            <button type="button" className={styles.others} onClick={() => setExpanded(true)}>
                <IntlText id="last_users_message.others" values={{numOthers: names.length - 1}} />
            </button>
            <FormattedMarkdownText id={`last_users_message.${kind}.type`} values={{actor}} />
        </p>
    );
}
