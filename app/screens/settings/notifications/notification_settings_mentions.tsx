/*
 * Builds the list of settings for words and replies that notify the user, and the dialog in which
 * the keywords are edited. The username switch and the keywords share one stored string,
 * `mention_keys`: it is split into words on each render, and a change merges one part into those
 * words and writes the whole string back. The first name, channel-wide and reply settings are
 * separate fields that go straight to `change`. The typed keywords stay in the state of the row
 * until the save button hands them to `changeWords`.
 */
import {useState} from 'react';
import {getUnsavedSetting} from '@/actions/users/notify_props';
import {Dialog} from '@/components/kit/dialog';
import {LocalizedTextInput} from '@/components/kit/fields/localized_text_input';
import {ChoiceRow} from '@/components/kit/rows/choice_row';
import {Row} from '@/components/kit/rows/row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useNotifyProps} from '@/hooks/use_notify_props';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {type MentionWords, readMentionKeys, writeMentionKeys} from './mention_keys';
import styles from './mentions.module.css';

interface KeywordsProps {
    /**
     * Shown under the title of the row. When it is empty, the row shows a hint instead.
     */
    value: string;
    /** The text in the dialog when it opens. */
    draft: string;
    /**
     * Gets the text exactly as typed, and only from the save button. Cancelling drops it.
     */
    onSave: (value: string) => void;
}

/**
 * The row and its dialog are one component, so the typed text outlives the dialog, which is
 * mounted only while `isOpen` is true. The text is therefore reset on opening, not on closing.
 */
function KeywordsRow({value, draft, onSave}: KeywordsProps) {
    const text = useText();
    const [isOpen, setOpen] = useState(false);
    // `draft` is only the initial value here. React ignores later values of it, so a draft that
    // changes after the first render gets in through the reset in `onPress`.
    const [typed, setTyped] = useState(draft);
    const title = text('mobile.notification_settings_mentions.keywords');
    return (
        <>
            <Row
                title={title}
                description={value || text('mobile.notification_settings_mentions.keywordsDescription')}
                onPress={() => {
                    // Starts each opening from the current draft. Without this, text from a
                    // cancelled edit would still be in the field the next time.
                    setTyped(draft);
                    setOpen(true);
                }}
                testID="notification_settings_mentions.keywords"
            />
            {isOpen && (
                <Dialog
                    title={title}
                    actions={[
                        {text: text('mobile.notification_settings.modal_cancel'), style: 'cancel'},
                        {text: text('mobile.notification_settings.modal_save'), onPress: () => onSave(typed)},
                    ]}
                    onGone={() => setOpen(false)}
                >
                    <LocalizedTextInput
                        className={styles.keywords}
                        value={typed}
                        placeholder={{id: 'mobile.notification_settings_mentions.keywordsDescription'}}
                        description={text('mobile.notification_settings_mentions.keywordsHelp')}
                        autoCapitalize="none"
                        autoCorrect="off"
                        enterKeyHint="done"
                        onChangeText={setTyped}
                    />
                </Dialog>
            )}
        </>
    );
}

/**
 * Sets the keywords and replies that cause notifications. Keywords that could not be saved return when their dialog is
 * opened again.
 */
export function NotificationSettingsMentions() {
    const text = useText();
    const [props, change] = useNotifyProps();
    // With no current user both names are empty strings, which also hides the row for the first
    // name.
    const {username = '', first_name: firstName = ''} = useSelector(getCurrentUser) ?? {};
    // The choice about replies is offered only while collapsed threads are off.
    const hasReplies = !useSelector(isCollapsedThreadsEnabled);
    // Keywords from a save that failed, or nothing. They fill only the dialog, through `draft`,
    // while the row and the switches go on showing `props`.
    const unsavedKeys = useSelector(state => getUnsavedSetting(state, 'mention_keys'));
    // The username is needed to read the string as well as to write it, because the mention of the
    // username is kept in the same string as the keywords. Both calls must get the same name.
    const words = readMentionKeys(props.mention_keys, username);
    // Both parts have to be written together, or changing one would lose the other. For example,
    // turning the username off while the keywords are "lunch" writes `usernameMention: false` with
    // "lunch" unchanged.
    const changeWords = (changed: Partial<MentionWords>) =>
        change({mention_keys: writeMentionKeys({...words, ...changed}, username)});

    return (
        <main className="page" data-testid="notification_settings_mentions.screen">
            {firstName && (
                <SwitchRow
                    title={firstName}
                    description={text('mobile.notification_settings.mentions.sensitiveName')}
                    checked={props.first_name === 'true'}
                    onChange={isOn => change({first_name: String(isOn)})}
                />
            )}
            <SwitchRow
                title={username}
                description={text('mobile.notification_settings.mentions.sensitiveUsername')}
                checked={words.usernameMention}
                onChange={usernameMention => changeWords({usernameMention})}
            />
            <SwitchRow
                title="@channel, @all, @here"
                description={text('mobile.notification_settings.mentions.channelWide')}
                checked={props.channel === 'true'}
                onChange={isOn => change({channel: String(isOn)})}
            />
            <KeywordsRow
                value={words.keywords}
                draft={readMentionKeys(unsavedKeys ?? props.mention_keys, username).keywords}
                onSave={keywords => changeWords({keywords})}
            />
            {hasReplies && (
                <ChoiceRow
                    title={text('user.settings.notifications.comments')}
                    question={text('mobile.notification_settings.mentions.reply_title')}
                    value={props.comments || 'any'}
                    options={[
                        {value: 'any', label: text('mobile.account_notifications.threads_start_participate')},
                        {value: 'root', label: text('mobile.account_notifications.threads_start')},
                        {value: 'never', label: text('mobile.account_notifications.threads_mentions')},
                    ]}
                    onSave={comments => change({comments})}
                />
            )}
        </main>
    );
}
