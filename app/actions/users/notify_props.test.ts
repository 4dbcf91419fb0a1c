/*
 * Checks how notification settings are saved: the store changes before the answer, a failure is
 * undone and reported, and typed texts outlive a failed or unfinished request. The chat's controls
 * delay, hold or fail single routes to bring about each case. Some tests use a second session or a
 * live connection, as the change then comes from elsewhere.
 */
import {expect, test} from 'vitest';
import {loadMe} from '@/actions/session/load_me';
import {setStatus} from '@/actions/users/statuses';
import {getNotificationProps} from '@/model/users/notify_props';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {get} from '@/store/selectors/settings/preferences';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {getUnsavedSetting, saveEmailInterval, saveNotifyProps} from './notify_props';

const chat = await startChat();

const propsOf = (state: GlobalState) => getNotificationProps(getCurrentUser(state));

test('each change starts from the result of the one before, and a failed one is reported and undone', async () => {
    const ben = await chat.signIn('ben');
    const save = (push: string) => ben.dispatch(saveNotifyProps({push}));
    // The delay makes the two changes below overlap. If the second started from the settings
    // before the first, `push` would fall back to its old value.
    chat.controls.delay('PUT /users/me/patch', 30);
    await Promise.all([save('all'), ben.dispatch(saveNotifyProps({email: 'false'}))]);
    expect(propsOf(ben.getState())).toMatchObject({push: 'all', email: 'false'});

    chat.controls.fail('PUT /users/me/patch');
    const saving = save('none');
    // The screen may open again before the answer.
    expect(propsOf(ben.getState())).toMatchObject({push: 'none', email: 'false'});
    await saving;
    // Only the failed change is taken back, to the result of the two before it.
    expect(propsOf(ben.getState())).toMatchObject({push: 'all', email: 'false'});
    expect(ben.told).toEqual([expect.objectContaining({title: 'mobile.notification_settings.save_failed_title'})]);
});

// A change between an interval and no emails involves both the user's settings and a preference,
// which have separate routes. Each row lets one of the two fail.
test.each([
    ['3600', '0', 'PUT /users/me/patch'],
    ['3600', '0', 'PUT /users/:id/preferences'],
    ['0', '3600', 'PUT /users/me/patch'],
    ['0', '3600', 'PUT /users/:id/preferences'],
])('a refused change of emails from every %s to every %s seconds leaves one of them', async (from, to, route) => {
    const ben = await chat.signIn('ben');
    // The interval counts only while emails are on. Otherwise it is "0", whatever the preference
    // says.
    const getInterval = () =>
        propsOf(ben.getState()).email === 'true' ? get(ben.getState(), 'notifications', 'email_interval') : '0';
    await ben.dispatch(saveEmailInterval(from));
    expect(getInterval()).toBe(from);
    chat.controls.fail(route, 400);
    await ben.dispatch(saveEmailInterval(to));
    expect(ben.told).toHaveLength(1);
    // Either value will do, as one of the two requests may have succeeded, but no third one may
    // appear.
    expect([from, to]).toContain(getInterval());
});

test('a typed text returns if the app was closed before the server had it', async () => {
    const ben = await chat.signIn('ben');
    // The request stays open until it is released, as if the app had closed in between.
    chat.controls.hold('PUT /users/me/patch');
    const saving = ben.dispatch(saveNotifyProps({mention_keys: 'garden'}));
    // As the next start does.
    await ben.dispatch(loadMe());
    // The user was loaded without the text, so it can come only from what the device has kept.
    expect(getUnsavedSetting(ben.getState(), 'mention_keys')).toBe('garden');
    chat.controls.release('PUT /users/me/patch');
    await saving;
    // Once the server has the text, the kept copy must be gone.
    expect(ben.getState().views.formTexts).toEqual({});
});

test.each(['auto_responder_message', 'mention_keys'] as const)(
    'a text for "%s" that could not be saved returns until another device saves one',
    async name => {
        const [phone, laptop] = [await chat.signIn('ben'), await chat.signIn('ben')];
        // The phone needs the connection to hear of the change that the laptop makes.
        await connect(phone);
        chat.controls.fail('PUT /users/me/patch');
        await phone.dispatch(saveNotifyProps({[name]: 'Monday'}));
        expect(getUnsavedSetting(phone.getState(), name)).toBe('Monday');

        await laptop.dispatch(saveNotifyProps({[name]: 'Friday'}));
        // The newer text has to arrive first. It then makes the phone's unsaved one obsolete.
        await phone.until(state => propsOf(state)[name] === 'Friday');
        expect(getUnsavedSetting(phone.getState(), name)).toBeUndefined();
    },
);

test('a new status turns off automatic replies, and they can be turned on again', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const user_id = getCurrentUserId(ada.getState());
    const isOut = (state: GlobalState) => getStatusForUserId(state, user_id) === 'ooo';
    // The second round shows that replies can be turned on again after a status has turned them
    // off.
    for (let times = 0; times < 2; times += 1) {
        await ada.dispatch(saveNotifyProps({auto_responder_active: 'true', auto_responder_message: 'Away.'}));
        await ada.until(isOut);
        await ada.dispatch(setStatus({user_id, status: 'online'}));
        // The status and the setting may arrive separately, so both are awaited before the next
        // round.
        await ada.until(state => !isOut(state) && propsOf(state).auto_responder_active === 'false');
    }
});
