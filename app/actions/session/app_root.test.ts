/*
 * Checks with a signed-in user that purging the store asks once for a restart and keeps the user
 * id, and that loading an unchanged configuration afterwards leaves the stored one in place.
 */
import {expect, test, vi} from 'vitest';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';
import {loadConfig, purgeOfflineStore} from './app_root';

const chat = await startChat();

test('the app begins anew with its user and what it knows of the server', async () => {
    const ben = await chat.signIn('ben');
    const userId = getCurrentUserId(ben.getState());
    const onRestart = vi.fn();
    ben.events.on('RESTART_APP', onRestart);
    ben.dispatch(purgeOfflineStore());
    expect(onRestart).toHaveBeenCalledTimes(1);
    expect(getCurrentUserId(ben.getState())).toBe(userId);

    const config = getConfig(ben.getState());
    expect(await ben.dispatch(loadConfig())).toEqual({config});
    // `toBe` compares identity: a dispatch of equal content would have put another object here.
    expect(getConfig(ben.getState())).toBe(config);
});
