import {useState} from 'react';
import {getUnsavedSetting} from '@/actions/users/notify_props';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import {getNotificationProps} from '@/model/users/notify_props';
import {useSelector} from '@/store/react';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import styles from './auto_responder.module.css';
import {SettingTextArea} from './setting_text_area';
import {useSaveOnLeave} from './use_save_on_leave';

/**
 * Whether the server sends automatic replies. A user whose connection is lost is shown as offline, so that status doesn't
 * mean that the replies have ended.
 */
function areRepliesOn(state: GlobalState): boolean {
    const status = getStatusForUserId(state, getCurrentUserId(state));
    return (
        getNotificationProps(getCurrentUser(state)).auto_responder_active === 'true' &&
        (status === General.OUT_OF_OFFICE || status === General.OFFLINE)
    );
}

/**
 * Switches the automatic reply to direct messages on or off, and sets its text. While it is on, the user's status is
 * "out of office". Changes are saved when the user leaves the screen. If that fails, the text returns the next time.
 */
export function NotificationSettingsAutoResponder() {
    const text = useText();
    const stored = getNotificationProps(useSelector(getCurrentUser));
    const isOn = useSelector(areRepliesOn);
    const defaultMessage = text('mobile.notification_settings.auto_responder.default_message');
    const storedMessage = stored.auto_responder_message || defaultMessage;
    const unsavedMessage = useSelector(state => getUnsavedSetting(state, 'auto_responder_message'));
    // Both are undefined until the user changes them. The stored values are shown then, but not saved: they can be old.
    const [chosen, choose] = useState<boolean>();
    const [typed, setTyped] = useState<string>();
    const isActive = chosen ?? isOn;
    const message = typed ?? unsavedMessage ?? storedMessage;

    useSaveOnLeave(
        () => {
            const auto_responder_message = message || defaultMessage;
            if (isActive !== isOn) {
                return {auto_responder_active: String(isActive), auto_responder_message};
            }
            return auto_responder_message === storedMessage ? undefined : {auto_responder_message};
        },
        () => {
            choose(undefined);
            setTyped(undefined);
        },
    );

    return (
        <main className="page" data-testid="notification_settings_auto_responder.screen">
            <SwitchRow
                title={text('mobile.notification_settings.auto_responder.enabled')}
                checked={isActive}
                onChange={choose}
                testID="notification_settings_auto_responder.enabled"
            />
            <div className={styles.message}>
                {isActive && (
                    <SettingTextArea
                        label={text('mobile.notification_settings.auto_responder.message_title')}
                        placeholder={{id: 'mobile.notification_settings.auto_responder.message_placeholder'}}
                        value={message}
                        onChangeText={setTyped}
                    />
                )}
                <p className="field-note">{text('mobile.notification_settings.auto_responder.footer_message')}</p>
            </div>
        </main>
    );
}
