import {useState} from 'react';
import {getUnsavedSetting} from '@/actions/users/notify_props';
import {Dialog} from '@/components/kit/dialog';
import {LocalizedTextInput} from '@/components/kit/fields/localized_text_input';
import {ChoiceRow} from '@/components/kit/rows/choice_row';
import {Row} from '@/components/kit/rows/row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useText} from '@/i18n/use_text';
import {getNotificationProps} from '@/model/users/notify_props';
import {useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {readMentionKeys, writeMentionKeys} from './mention_keys';
import styles from './mentions.module.css';
import {useSaveOnLeave} from './use_save_on_leave';

function KeywordsRow({value, onSave}: {value: string; onSave: (value: string) => void}) {
    const text = useText();
    const [isOpen, setOpen] = useState(false);
    const [typed, setTyped] = useState(value);
    const title = text('mobile.notification_settings_mentions.keywords');
    return (
        <>
            <Row
                title={title}
                description={value || text('mobile.notification_settings_mentions.keywordsDescription')}
                onPress={() => {
                    setTyped(value);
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
 * Sets the keywords and replies that cause notifications. Changes are saved when the user leaves the screen. Without any,
 * nothing is sent: a device that has just woken up would undo what another one has changed meanwhile. Keywords that could
 * not be saved return the next time, and are sent then.
 */
export function NotificationSettingsMentions() {
    const text = useText();
    const user = useSelector(getCurrentUser);
    const {username = '', first_name: firstName = ''} = user ?? {};
    const hasReplies = !useSelector(isCollapsedThreadsEnabled);
    const {mention_keys, first_name, channel, comments} = getNotificationProps(user);
    const unsavedKeys = useSelector(state => getUnsavedSetting(state, 'mention_keys'));
    const words = readMentionKeys(unsavedKeys ?? mention_keys, username);
    const stored = {...words, first_name, channel, comments: comments || 'any'};
    // Only the settings that were changed here, so that saving keeps the changes from other devices.
    const [changes, setChanges] = useState<Partial<typeof stored>>({});
    const choice = {...stored, ...changes};
    const change = (changed: typeof changes) => setChanges(last => ({...last, ...changed}));

    useSaveOnLeave(
        () => {
            const {keywords, usernameMention, ...props} = changes;
            if ((keywords ?? usernameMention ?? unsavedKeys) !== undefined) {
                return {...props, mention_keys: writeMentionKeys(choice, username)};
            }
            return Object.keys(props).length ? props : undefined;
        },
        () => setChanges({}),
    );

    return (
        <main className="page" data-testid="notification_settings_mentions.screen">
            {firstName && (
                <SwitchRow
                    title={firstName}
                    description={text('mobile.notification_settings.mentions.sensitiveName')}
                    checked={choice.first_name === 'true'}
                    onChange={isOn => change({first_name: String(isOn)})}
                />
            )}
            <SwitchRow
                title={username}
                description={text('mobile.notification_settings.mentions.sensitiveUsername')}
                checked={choice.usernameMention}
                onChange={usernameMention => change({usernameMention})}
            />
            <SwitchRow
                title="@channel, @all, @here"
                description={text('mobile.notification_settings.mentions.channelWide')}
                checked={choice.channel === 'true'}
                onChange={isOn => change({channel: String(isOn)})}
            />
            <KeywordsRow value={choice.keywords} onSave={keywords => change({keywords})} />
            {hasReplies && (
                <ChoiceRow
                    title={text('user.settings.notifications.comments')}
                    question={text('mobile.notification_settings.mentions.reply_title')}
                    value={choice.comments}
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
