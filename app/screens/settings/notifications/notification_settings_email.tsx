/*
 * Combines three sources into one choice of email interval: the user's notification properties,
 * the stored interval and the server configuration. `computeEmailInterval` reduces them to a value
 * that is among the options, and a new choice goes through `useOptimisticValue` to
 * `saveEmailInterval`. The switch for threads is separate and changes the notification properties
 * directly.
 */
import {saveEmailInterval} from '@/actions/users/notify_props';
import {ChoiceRow} from '@/components/kit/rows/choice_row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useNotifyProps} from '@/hooks/use_notify_props';
import {useOptimisticValue} from '@/hooks/use_optimistic_value';
import {useText} from '@/i18n/use_text';
import {Preferences} from '@/model/settings/preferences';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {get, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {computeEmailInterval} from './email_interval';

const {CATEGORY_NOTIFICATIONS, EMAIL_INTERVAL, INTERVAL_NOT_SET} = Preferences;

/**
 * The default is given as a string because `computeEmailInterval` parses text.
 */
const getStoredInterval = (state: GlobalState) =>
    get(state, CATEGORY_NOTIFICATIONS, EMAIL_INTERVAL, String(INTERVAL_NOT_SET));

/** Sets whether and how often the server sends email notifications. */
export function NotificationSettingsEmail() {
    const text = useText();
    const dispatch = useDispatch();
    const [props, change] = useNotifyProps();
    const stored = useSelector(getStoredInterval);
    const {SendEmailNotifications, EnableEmailBatching} = useSelector(getConfig);
    const hasThreads = useSelector(isCollapsedThreadsEnabled);
    const canSend = SendEmailNotifications === 'true';
    const hasBatching = EnableEmailBatching === 'true';
    const isOn = props.email === 'true';
    // If the server can't send emails or the user has turned them off, this is "0", whatever is
    // stored. Otherwise the result depends on batching: a stored "900" stays "900" with it, but
    // becomes "30" without it, since the longer options are then not offered.
    const [interval, chooseInterval] = useOptimisticValue(
        computeEmailInterval(canSend && isOn, hasBatching, stored),
        value => dispatch(saveEmailInterval(value)),
        () => undefined,
    );
    const id = 'notification_settings_email';
    return (
        <main className="page" data-testid={`${id}.screen`}>
            <ChoiceRow
                title={text('user.settings.notifications.email.send')}
                value={interval}
                options={[
                    {
                        value: '30',
                        label: text('user.settings.notifications.email.immediately'),
                        testID: `${id}.immediately.action`,
                    },
                    ...(hasBatching
                        ? [
                              {value: '900', label: text('mobile.user.settings.notifications.email.fifteenMinutes')},
                              {value: '3600', label: text('user.settings.notifications.email.everyHour')},
                          ]
                        : []),
                    {
                        value: '0',
                        label: text('user.settings.notifications.email.never'),
                        testID: `${id}.never.action`,
                    },
                ]}
                help={text('user.settings.notifications.emailInfo')}
                description={canSend ? undefined : text('user.settings.notifications.email.disabled')}
                disabledReason={canSend ? undefined : text('user.settings.general.emailHelp2')}
                onSave={value => {
                    // The shown interval can differ from the stored one, so a press on the option
                    // already selected may still have something to save. With emails on, batching
                    // and "-1" stored, "900" is shown, and pressing it saves "900". With "3600"
                    // both shown and stored, pressing it does nothing.
                    if (value !== interval || value !== stored) {
                        chooseInterval(value);
                    }
                }}
                testID={`${id}.send`}
            />
            {hasThreads && isOn && (
                <SwitchRow
                    title={text('user.settings.notifications.email_threads.title_android')}
                    description={text('user.settings.notifications.email_threads.description')}
                    checked={props.email_threads === 'all'}
                    onChange={isAll => change({email_threads: isAll ? 'all' : 'mention'})}
                />
            )}
        </main>
    );
}
