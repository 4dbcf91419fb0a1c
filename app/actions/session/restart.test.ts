/*
 * Runs the purge and the collapsed-threads listener against a chat that is started once for all
 * tests. Each test signs a user in, changes something through dispatched actions, purges the
 * store, and then loads from the server again to see what was kept. `chat.controls` makes requests
 * fail or changes the server's configuration between these steps.
 */
import {expect, test, vi} from 'vitest';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {createPost} from '@/actions/posts/send_post';
import {loadConfig} from '@/actions/server/load_config';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {onCollapsedThreadsChanged, purgeOfflineStore} from './restart';

const chat = await startChat();

test('a purge keeps the signed-in user and the configuration', async () => {
    const ben = await chat.signIn('ben');
    const userId = getCurrentUserId(ben.getState());
    const onRestart = vi.fn();
    ben.events.on('RESTART_APP', onRestart);
    ben.dispatch(purgeOfflineStore());
    expect(onRestart).toHaveBeenCalledTimes(1);
    expect(getCurrentUserId(ben.getState())).toBe(userId);

    const config = getConfig(ben.getState());
    // `config` was read after the purge, and `toBe` compares identity: loading an unchanged
    // configuration has to leave the same object in the store.
    expect(await ben.dispatch(loadConfig())).toEqual({data: config});
    expect(getConfig(ben.getState())).toBe(config);
});

test('a purge keeps posts that could not be sent', async () => {
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    chat.controls.fail('POST /posts', 500);
    await ben.dispatch(createPost({channel_id: ben.channelId, message: 'Not sent yet'}));
    // The purge has to meet a post that is already marked as failed, so the test waits for that
    // mark first.
    await ben.until(() => ben.find('Not sent yet').failed === true);
    ben.dispatch(purgeOfflineStore());
    await ben.dispatch(loadPostsIfNecessaryWithRetry(ben.channelId));
    expect(ben.getMessages()[0]).toBe('Not sent yet');
});

test('reports when the user or the server changes the collapsed-threads setting', async () => {
    const ada = await chat.signIn('ada');
    const userId = getCurrentUserId(ada.getState());
    const choose = (value: string) =>
        ada.dispatch(
            savePreferences(userId, [buildPreference('display_settings', userId, 'collapsed_reply_threads', value)]),
        );
    const onChange = vi.fn();
    onCollapsedThreadsChanged(ada, onChange);
    const isOn = isCollapsedThreadsEnabled(ada.getState());
    await choose(isOn ? 'off' : 'on');
    expect(onChange).toHaveBeenCalledTimes(1);
    // The same value a second time changes nothing, and neither does the purge that follows, so
    // the count stays at one.
    await choose(isOn ? 'off' : 'on');
    ada.dispatch(purgeOfflineStore());
    expect(onChange).toHaveBeenCalledTimes(1);
    // The server's setting now overrides the user's choice. If the setting was on at first, the
    // user has chosen `off` and `always_on` turns it on again; otherwise `disabled` turns off what
    // the user has switched on.
    chat.controls.changeConfig({CollapsedThreads: isOn ? 'always_on' : 'disabled'});
    await ada.dispatch(loadConfig());
    expect(onChange).toHaveBeenCalledTimes(2);
});
