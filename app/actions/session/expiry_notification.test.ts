/*
 * Checks the notification about the session's end through what the platform module keeps in the
 * app's storage, first with sessions of fixed length, then with sessions that activity extends.
 */
import {getItem} from '@platform/app_storage';
import {expect, test} from 'vitest';
import type {FormatText} from '@/i18n/use_text';
import {startChat} from '../../../test/support/chat';
import {scheduleExpiredNotification} from './expiry_notification';

const chat = await startChat();
const text: FormatText = (_id, {daysCount} = {}) => `after ${daysCount} days`;

test('schedules a notification for the end of the session, unless the server extends sessions with activity', async () => {
    chat.controls.changeConfig({ExtendSessionLengthWithActivity: 'false'});
    const ada = await chat.signIn('ada');
    await ada.dispatch(scheduleExpiredNotification(text));
    const [notification] = JSON.parse((await getItem('@scheduledNotifications')) ?? '');
    // Days are rounded up, so anything above 29 and up to 30 gives 30, and the time since the
    // sign-in doesn't matter.
    expect(notification).toMatchObject({body: 'after 30 days', userInfo: {local: true}});
    expect(notification.fireDate).toBeGreaterThan(Date.now());

    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: {ExtendSessionLengthWithActivity: 'true'}});
    await ada.dispatch(scheduleExpiredNotification(text));
    // Cancelling removes the whole key, including the notification scheduled above.
    expect(await getItem('@scheduledNotifications')).toBeNull();
});
