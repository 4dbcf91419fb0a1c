/*
 * Lets the user pick the push level of one channel and, for mentions with collapsed threads
 * enabled, whether threads push too. The stored member settings are filled up with defaults and
 * handed to an optimistic value, which the radio buttons and the switch both read and change. A
 * change passes the whole pair on, and the save callback then decides which fields go to the
 * server. A failed save is reported with an alert.
 */
import {updateChannelNotifyProps} from '@/actions/channels/channel_notifications';
import {tell} from '@/alerts/alerts';
import {RadioButtonGroup} from '@/components/kit/rows/radio_button_group';
import {SectionHeader} from '@/components/kit/rows/row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useOptimisticValue} from '@/hooks/use_optimistic_value';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {NotificationLevels} from '@/model/views';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUser} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';

const {DEFAULT, ALL, MENTION, NONE} = NotificationLevels;

/**
 * The order here is the order of the radio buttons.
 */
const LEVELS: ReadonlyArray<[level: string, label: MessageId]> = [
    [DEFAULT, 'channel_notifications.preference.global_default'],
    [ALL, 'channel_notifications.preference.all_activity'],
    [MENTION, 'channel_notifications.preference.only_mentions'],
    [NONE, 'channel_notifications.preference.never'],
];

/** Selects the messages of a channel that cause push notifications. Each choice is saved at once. */
export function ChannelNotificationPreference({channelId}: ScreenProps['ChannelNotificationPreference']) {
    const text = useText();
    const dispatch = useDispatch();
    const user = useSelector(getCurrentUser);
    // Undefined while the user's membership is not in the store. The defaults below then apply.
    const stored = useSelector(state => getMyChannelMember(state, channelId)?.notify_props);
    const hasThreads = useSelector(isCollapsedThreadsEnabled);

    // A missing or empty field falls back: no push level counts as DEFAULT, no thread level as
    // ALL. The thread level is sent only with collapsed threads enabled, so otherwise the stored
    // one isn't overwritten by a value the user couldn't see.
    const [chosen, choose] = useOptimisticValue(
        {push: stored?.push || DEFAULT, push_threads: stored?.push_threads || ALL},
        ({push, push_threads}) =>
            dispatch(updateChannelNotifyProps(user?.id ?? '', channelId, hasThreads ? {push, push_threads} : {push})),
        error => tell({text: 'channel_notifications.preference.save_error', error}),
    );

    // Lower-cased before the comparison, so a stored "Mention" would still match MENTION.
    const globalLevel = user?.notify_props?.push?.toLowerCase();
    // The check also narrows the type, so the message id built from it is a known one. Another
    // value, or a missing user, leaves the name of the global level empty.
    const notifyLevel =
        globalLevel === ALL || globalLevel === MENTION || globalLevel === NONE
            ? text(`channel_header.notificationPreference.${globalLevel}`)
            : '';
    // Both controls spread the chosen pair and replace one field. Moving from MENTION to NONE
    // hides the switch but keeps its thread level, so it returns unchanged with MENTION.
    return (
        <main className="page" data-testid="channel_notification_preference.screen">
            <SectionHeader>{text('channel_notifications.preference.header')}</SectionHeader>
            <RadioButtonGroup
                name="pushSettings"
                label={text('channel_notifications.preference.header')}
                options={LEVELS.map(([value, label]) => ({
                    value,
                    label: text(label, {notifyLevel}),
                    checked: value === chosen.push,
                }))}
                onSelect={push => choose({...chosen, push})}
            />
            {hasThreads && chosen.push === MENTION && (
                <div className="group">
                    <SwitchRow
                        title={text('mobile.notification_settings.push_threads.title_android')}
                        description={text('mobile.notification_settings.push_threads.description')}
                        checked={chosen.push_threads === ALL}
                        onChange={isOn => choose({...chosen, push_threads: isOn ? ALL : MENTION})}
                        testID="channel_notification_preference.threads"
                    />
                </div>
            )}
        </main>
    );
}
