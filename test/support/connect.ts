import {init} from '@/actions/live/connection';
import type {TestApp} from './test_app';

/** Opens an app's websocket, and waits for the "hello" event. Events before it would be missed. */
export async function connect({dispatch, events}: Pick<TestApp, 'dispatch' | 'events'>): Promise<void> {
    const hello = new Promise(resolve => events.on('server_version_changed', resolve));
    dispatch(init());
    await hello;
}
