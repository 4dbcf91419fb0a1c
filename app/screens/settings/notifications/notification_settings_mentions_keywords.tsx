import {useState} from 'react';
import {useText} from '@/i18n/use_text';
import {useAppearance} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import styles from './mentions.module.css';
import {SettingTextArea} from './setting_text_area';

/**
 * Edits the keywords that cause notifications. `onBack` gets them when the screen disappears. Nothing opens this screen:
 * `NotificationSettingsMentions` has a dialog for them.
 */
export function NotificationSettingsMentionsKeywords({
    keywords,
    onBack,
}: ScreenProps['NotificationSettingsMentionsKeywords']) {
    const text = useText();
    const [typed, setTyped] = useState(keywords);
    useAppearance({onDisappear: () => onBack(typed)});
    return (
        <main className="page" data-testid="notification_settings_mentions_keywords.screen">
            <SettingTextArea
                className={styles.keywordsPage}
                value={typed}
                placeholder={{id: 'mobile.notification_settings_mentions.keywordsDescription'}}
                description={text('mobile.notification_settings_mentions.keywordsHelp')}
                onChangeText={setTyped}
            />
        </main>
    );
}
