/*
 * Signs in as ada on a test chat server and checks what the store shows while preference requests
 * fail, run late or overlap. The tests change one and the same preference, mostly through
 * `choose`, and read it back through `chosen`, so their requests wait in one queue.
 * `chat.controls` settles how a route will answer, so it has to be set before the action is
 * dispatched.
 */
import {expect, it} from 'vitest';
import {doReconnect} from '@/actions/live/resync_after_reconnect';
import type {AsyncAction} from '@/actions/server_call';
import {loadMe} from '@/actions/session/load_me';
import {get} from '@/store/selectors/settings/preferences';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import type {TestApp} from '../../../test/support/test_app';
import {watchTraffic} from '../../../test/support/traffic';
import {buildPreference, deletePreferences, savePreferences} from './preferences';

const chat = await startChat();
const SAVE = 'PUT /users/:id/preferences';
const DELETE = 'POST /users/:id/preferences/delete';
const TEAMS = 'GET /users/:id/teams';

const userOf = (app: TestApp) => app.getState().entities.users.currentUserId;
const choose = (app: TestApp, value: string) =>
    app.dispatch(savePreferences(userOf(app), [buildPreference('display_settings', userOf(app), 'x', value)]));
const chosen = (app: TestApp) => get(app.getState(), 'display_settings', 'x', 'none');

it('applies a change at once, and rolls back when the server refuses', async () => {
    const ada = await chat.signIn('ada');
    // The first pass starts without a stored record, so the rollback only has to delete. The
    // second starts from the 'first' saved at the end of the pass before, which the rollback must
    // put back.
    for (const former of ['none', 'first']) {
        chat.controls.fail(SAVE);
        const saving = choose(ada, 'refused');
        expect(chosen(ada)).toBe('refused');
        expect((await saving).error).toBeTruthy();
        expect(chosen(ada)).toBe(former);
        expect(await choose(ada, 'first')).toEqual({data: true});
    }
});

it('keeps the newer value when the older one is refused late', async () => {
    const ada = await chat.signIn('ada');
    await choose(ada, 'first');
    chat.controls.delay(SAVE, 50);
    chat.controls.fail(SAVE);
    // 'second' is in the store before the delayed refusal arrives. The rollback compares records
    // by identity, finds one that isn't its own and leaves it.
    await Promise.all([choose(ada, 'refused'), choose(ada, 'second')]);
    expect(chosen(ada)).toBe('second');
});

it('keeps the last choice when the request of an earlier one is slow or repeated', async () => {
    const ada = await chat.signIn('ada');
    await connect(ada);
    const shown = [chosen(ada)];
    ada.subscribe(() => chosen(ada) !== shown.at(-1) && shown.push(chosen(ada)));
    chat.controls.delay(SAVE, 50);
    chat.controls.truncateAnswer(SAVE);
    const remove = deletePreferences(userOf(ada), [buildPreference('display_settings', userOf(ada), 'x')]);
    await Promise.all([choose(ada, 'early'), choose(ada, 'second'), ada.dispatch(remove), choose(ada, 'last')]);
    // Loads what the server ended up with. If that were anything but 'last', `shown` would get a
    // fifth new entry.
    await ada.dispatch(loadMe());
    // The events of the earlier choices change nothing.
    expect(shown.slice(1)).toEqual(['early', 'second', 'none', 'last']);
});

it.each([
    ['starts', () => loadMe()],
    ['resyncs after a reconnect', () => doReconnect(Date.now())],
])('keeps a change made while the app %s', async (_, load: () => AsyncAction<unknown>) => {
    const ada = await chat.signIn('ada');
    await choose(ada, 'first');
    const {take} = watchTraffic(ada);
    chat.controls.hold(TEAMS);
    const loading = ada.dispatch(load());
    await expect.poll(() => take().requests).toContain('GET /users/me/teams');
    await choose(ada, 'second');
    chat.controls.release(TEAMS);
    await loading;
    expect(chosen(ada)).toBe('second');

    chat.controls.hold(SAVE);
    // Here the choice is in the store before the load begins, so comparing the records before and
    // after shows no change. Only the still running queue tells that the server's 'second' is out
    // of date.
    const saving = choose(ada, 'slow');
    await ada.dispatch(load());
    expect(chosen(ada)).toBe('slow');
    chat.controls.release(SAVE);
    await saving;
});

it('restores preferences that the server refuses to delete', async () => {
    const ada = await chat.signIn('ada');
    await choose(ada, 'kept');
    chat.controls.fail(DELETE);
    // This record has the default value 'true', but serves only to find the stored one. The
    // rollback must bring back 'kept' from the state before the deletion.
    const preferences = [buildPreference('display_settings', userOf(ada), 'x')];
    const deleting = ada.dispatch(deletePreferences(userOf(ada), preferences));
    expect(chosen(ada)).toBe('none');
    expect((await deleting).error).toBeTruthy();
    expect(chosen(ada)).toBe('kept');
});
