import {setTimeout as sleep} from 'node:timers/promises';
import {expect, test} from 'vitest';
import {setStatus} from '@/actions/users/statuses';
import {getNotificationProps} from '@/model/users/notify_props';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {get} from '@/store/selectors/settings/preferences';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {getUnsavedSetting, saveEmailInterval, saveNotifyProps, sendUnsentNotifyProps} from './notify_props';

const chat = await startChat();

const propsOf = (state: GlobalState) => getNotificationProps(getCurrentUser(state));

test('each change starts from the result of the one before, and a failed one is reported and undone', async () => {
    const ben = await chat.signIn('ben');
    const save = (push: string) => ben.dispatch(saveNotifyProps({push}));
    chat.controls.delay('PUT /users/me/patch', 30);
    await Promise.all([save('all'), ben.dispatch(saveNotifyProps({email: 'false'}))]);
    expect(propsOf(ben.getState())).toMatchObject({push: 'all', email: 'false'});

    chat.controls.fail('PUT /users/me/patch');
    const saving = save('none');
    // The screen may open again before the answer.
    expect(propsOf(ben.getState())).toMatchObject({push: 'none', email: 'false'});
    await saving;
    expect(propsOf(ben.getState())).toMatchObject({push: 'all', email: 'false'});
    expect(ben.told).toEqual([expect.objectContaining({title: 'mobile.notification_settings.save_failed_title'})]);
});

test.each([
    ['3600', '0', 'PUT /users/me/patch'],
    ['3600', '0', 'PUT /users/:id/preferences'],
    ['0', '3600', 'PUT /users/me/patch'],
    ['0', '3600', 'PUT /users/:id/preferences'],
])('a refused change of emails from every %s to every %s seconds leaves one of them', async (from, to, route) => {
    const ben = await chat.signIn('ben');
    const getInterval = () =>
        propsOf(ben.getState()).email === 'true' ? get(ben.getState(), 'notifications', 'email_interval') : '0';
    await ben.dispatch(saveEmailInterval(from));
    expect(getInterval()).toBe(from);
    chat.controls.fail(route, 400);
    await ben.dispatch(saveEmailInterval(to));
    expect(ben.told).toHaveLength(1);
    expect([from, to]).toContain(getInterval());
});

test.each(['auto_responder_message', 'mention_keys'] as const)(
    'a text for "%s" that could not be saved returns until another device saves one',
    async name => {
        const [phone, laptop] = [await chat.signIn('ben'), await chat.signIn('ben')];
        await connect(phone);
        chat.controls.fail('PUT /users/me/patch');
        await phone.dispatch(saveNotifyProps({[name]: 'Monday'}));
        expect(getUnsavedSetting(phone.getState(), name)).toBe('Monday');

        await laptop.dispatch(saveNotifyProps({[name]: 'Friday'}));
        await phone.until(state => propsOf(state)[name] === 'Friday');
        expect(getUnsavedSetting(phone.getState(), name)).toBeUndefined();
    },
);

test('the next start sends changes that were unsent when the app was closed, and undoes none from another device', async () => {
    const [phone, laptop] = [await chat.signIn('ben'), await chat.signIn('ben')];
    // The requests never end.
    Object.assign(phone.client, {getMe: () => new Promise(() => {})});
    for (const patch of [{auto_responder_message: 'Back on Mo', comments: 'root'}, {channel: 'false'}]) {
        phone.dispatch(saveNotifyProps(patch));
        await sleep(1);
    }
    const notify_props = {...propsOf(laptop.getState()), auto_responder_message: 'Back on Monday'};
    await laptop.client.patchMe({notify_props});
    const next = await chat.signIn('ben');
    await next.dispatch(saveEmailInterval('0'));
    await next.dispatch(saveNotifyProps({desktop: 'all'}));
    await next.dispatch(sendUnsentNotifyProps());
    const changed = {email: 'false', desktop: 'all', comments: 'root', channel: 'false'};
    expect(propsOf(next.getState())).toEqual({...notify_props, ...changed});
});

test('the next start does not send a change again that was saved just before one of the emails', async () => {
    const [phone, laptop] = [await chat.signIn('ben'), await chat.signIn('ben')];
    const notify_props = propsOf(laptop.getState());
    await Promise.all([phone.dispatch(saveNotifyProps({desktop: 'none'})), phone.dispatch(saveEmailInterval('0'))]);
    await laptop.client.patchMe({notify_props});
    const next = await chat.signIn('ben');
    await next.dispatch(sendUnsentNotifyProps());
    expect(propsOf(next.getState())).toEqual(notify_props);
});

test('a new status turns off automatic replies, and they can be turned on again', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const user_id = getCurrentUserId(ada.getState());
    const isOut = (state: GlobalState) => getStatusForUserId(state, user_id) === 'ooo';
    for (let times = 0; times < 2; times += 1) {
        await ada.dispatch(saveNotifyProps({auto_responder_active: 'true', auto_responder_message: 'Away.'}));
        await ada.until(isOut);
        await ada.dispatch(setStatus({user_id, status: 'online'}));
        await ada.until(state => !isOut(state) && propsOf(state).auto_responder_active === 'false');
    }
});
