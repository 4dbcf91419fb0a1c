/*
 * Builds the settings for push notifications: which activity sends them, whether threads count,
 * and in which status of the user they arrive. Stored values are first narrowed to the options on
 * offer, and those narrowed values decide which rows are shown. Choices are passed to `change` one
 * field at a time. The test row works apart from this: it shows a local notification, reports a
 * fault if there is one, and then registers the device for push.
 */
import {localNotification} from '@platform/local_notifications';
import {registerForPush} from '@/actions/server/device';
import {tell} from '@/alerts/alerts';
import {ChoiceRow} from '@/components/kit/rows/choice_row';
import {Row} from '@/components/kit/rows/row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useNotifyProps} from '@/hooks/use_notify_props';
import {useText} from '@/i18n/use_text';
import {useSelector, useStore} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getDisplayName} from '@/store/selectors/users/users';

/** Sets when the devices of the user show push notifications, and can show one as a test. */
export function NotificationSettingsMobile() {
    const text = useText();
    // The store is read through `getState` when the test row is pressed, so this component needs
    // no subscription to the name of the user.
    const {dispatch, getState} = useStore();
    const [props, change] = useNotifyProps();
    // The config holds strings, so only the exact text "true" enables push. A missing value counts
    // as off, and then the first row is disabled with a reason.
    const isEnabled = useSelector(getConfig).SendPushNotifications === 'true';
    // The switch for threads also needs `push` to be "mention". With "all" or "none" it is hidden,
    // and its stored value is left as it is.
    const hasThreads = useSelector(isCollapsedThreadsEnabled);
    // A missing or unknown value becomes "mention", so that one of the three options is always
    // selected. This affects only what is shown: nothing is stored until the user picks an option.
    const push = props.push === 'all' || props.push === 'none' ? props.push : 'mention';
    // Narrowed in the same way, with "online" as the fallback. An undefined `push_status`
    // therefore shows as "online".
    const status = props.push_status === 'away' || props.push_status === 'offline' ? props.push_status : 'online';
    // Needs both the server and the user to allow push. If the server has it off and `push` is
    // "all", this is false, and the status row and the test row are hidden although the stored
    // choice remains.
    const isOn = isEnabled && push !== 'none';
    const id = 'notification_settings_mobile';

    // Shows a notification that looks as if the user had sent it to themselves, since both the
    // sender id and the name are their own.
    const sendTestNotification = async () => {
        // One snapshot serves the id and the name, so the two belong to the same user.
        const state = getState();
        const fault = await localNotification({
            body: text('mobile.notification_settings_mobile.test_push'),
            sender_id: getCurrentUserId(state),
            sender_name: getDisplayName(state, getCurrentUserId(state)),
            userInfo: {local: true, test: true},
        });
        // The fault is a string that completes the message id, so each fault that
        // `localNotification` can return needs a message whose id ends with it. A falsy result
        // means there is nothing to tell.
        if (fault) {
            tell(`mobile.notification_settings_mobile.test_${fault}`);
        }
        // Runs after a fault too, because the branch above does not return.
        dispatch(registerForPush());
    };

    return (
        <main className="page" data-testid={`${id}.screen`}>
            <ChoiceRow
                title={text('mobile.notification_settings_mobile.push_activity_android')}
                value={push}
                options={[
                    {value: 'all', label: text('user.settings.notifications.allActivity'), testID: `${id}.all.action`},
                    {
                        value: 'mention',
                        label: text('user.settings.notifications.onlyMentions'),
                        testID: `${id}.mentions.action`,
                    },
                    {value: 'none', label: text('user.settings.notifications.never'), testID: `${id}.never.action`},
                ]}
                description={isEnabled ? undefined : text('user.settings.push_notification.disabled')}
                disabledReason={isEnabled ? undefined : text('user.settings.push_notification.disabled_long')}
                onSave={value => change({push: value})}
                testID={`${id}.push`}
            />
            {hasThreads && push === 'mention' && (
                <SwitchRow
                    title={text('mobile.notification_settings.push_threads.title_android')}
                    description={text('mobile.notification_settings.push_threads.description')}
                    checked={props.push_threads === 'all'}
                    onChange={isAll => change({push_threads: isAll ? 'all' : 'mention'})}
                />
            )}
            {isOn && (
                <>
                    <ChoiceRow
                        title={text('mobile.notification_settings_mobile.push_status_android')}
                        value={status}
                        options={[
                            {value: 'online', label: text('user.settings.push_notification.online')},
                            {value: 'away', label: text('user.settings.push_notification.away')},
                            {value: 'offline', label: text('user.settings.push_notification.offline')},
                        ]}
                        onSave={value => change({push_status: value})}
                    />
                    <Row title={text('mobile.notification_settings_mobile.test')} onPress={sendTestNotification} />
                </>
            )}
        </main>
    );
}
