/*
 * Checks that a load kept alive by `keepLoaded` recovers in two ways: by a retry after the server
 * failed, and by a reconnect after a change happened offline. Both phases run in one test on the
 * same client, and the count of bindings in the store shows each step.
 */
import {expect, it} from 'vitest';
import {keepLoaded, retryFailedLoads} from '@/actions/loads';
import {byName} from '../../server/chat/by_name';
import {refreshBindings} from '../../server/chat/integrations/apps';
import {startChat} from '../../test/support/chat';
import {connect} from '../../test/support/connect';
import {enterChannel} from '../../test/support/enter_channel';
import {appBindings} from './fetch_bindings';

const {chat, controls, signIn} = await startChat();

it('loads the bindings again after a failed refresh, and after one that was missed', async () => {
    controls.changeConfig({EnableReliableWebSockets: 'false'});
    const ada = await enterChannel(await signIn('ada'), 'planning');
    await connect(ada);
    const user = byName(chat).user('ada');
    const countBindings = () => ada.getState().entities.apps.bindings.length;
    ada.dispatch(keepLoaded(appBindings(user.id, ada.channelId)));
    await expect.poll(countBindings).toBeGreaterThan(0);

    // The failed fetch clears the stored bindings, so a count of zero proves that the refresh was
    // tried before the retry starts.
    controls.fail('GET /plugins/com.halvane.apps/api/v1/bindings', 503);
    refreshBindings(chat, user);
    await ada.until(() => !countBindings());
    ada.dispatch(retryFailedLoads());
    await expect.poll(countBindings).toBeGreaterThan(0);

    controls.refuseSockets(true);
    controls.dropSockets('ada');
    await ada.until(({websocket}) => !websocket.connected);
    // The apps go while no socket is open, so the client can learn of it only by loading again
    // after it reconnects.
    chat.apps.length = 0;
    controls.refuseSockets(false);
    await expect.poll(countBindings).toBe(0);
});
