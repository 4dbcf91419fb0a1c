/*
 * Describes the notification screens as data and leaves the drawing to `SettingsRows`. Two
 * settings from the store shape the list: collapsed threads change the wording of the first row,
 * and the server configuration decides whether the automatic reply is listed. Each row only opens
 * its screen, and nothing is saved here.
 */
import {useText} from '@/i18n/use_text';
import {goToScreen} from '@/navigation/helpers';
import {SettingsRows} from '@/screens/settings/settings_rows';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';

/** The list of the screens with notification settings. */
export function NotificationSettings() {
    const text = useText();
    // The wording with replies is used only while collapsed threads are off.
    const hasReplies = !useSelector(isCollapsedThreadsEnabled);
    // This id serves as both the label of the row and the title passed to the screen, so the two
    // agree. The other rows use a separate id for the title.
    const mentions = hasReplies
        ? 'mobile.notification_settings.mentions_replies'
        : 'mobile.notification_settings.mentions';
    // Configuration values are strings, so the comparison with "true" is needed: the string
    // "false" would count as true by itself. A missing value hides the row.
    const hasAutoResponder = useSelector(getConfig).ExperimentalEnableAutomaticReplies === 'true';
    return (
        <main className="page" data-testid="notification_settings.screen">
            <SettingsRows
                rows={[
                    {
                        label: text(mentions),
                        icon: 'at',
                        onPress: () => goToScreen('NotificationSettingsMentions', {id: mentions}),
                        testID: 'notification_settings.mentions_replies.action',
                    },
                    {
                        label: text('mobile.notification_settings.mobile'),
                        icon: 'cellphone',
                        onPress: () =>
                            goToScreen('NotificationSettingsMobile', {id: 'mobile.notification_settings.mobile_title'}),
                        testID: 'notification_settings.mobile.action',
                    },
                    {
                        label: text('mobile.notification_settings.email'),
                        icon: 'email-outline',
                        onPress: () =>
                            goToScreen('NotificationSettingsEmail', {id: 'mobile.notification_settings.email_title'}),
                        testID: 'notification_settings.email.action',
                    },
                    {
                        label: text('mobile.notification_settings.ooo_auto_responder'),
                        icon: 'reply-outline',
                        isShown: hasAutoResponder,
                        onPress: () =>
                            goToScreen('NotificationSettingsAutoResponder', {
                                id: 'mobile.notification_settings.auto_responder_short',
                            }),
                    },
                ]}
            />
        </main>
    );
}
